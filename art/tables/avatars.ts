/*
 * Composes numbered portraits, 68 for the folder nan and 73 for nv, from lists of skins, hair,
 * clothes and other features. Ground and hair go round in a fixed cycle, a seeded generator picks
 * most of the rest, and a callback for each folder adds extras by index. Changing a list or the
 * order of the picks gives existing file numbers other faces.
 */
import { figure } from '../shapes'
import type { Look, Person } from '../people'
import { circle, seededRandom, paint, sheet, type Picture } from '../svg'

const skins = ['#fbdcc4', '#f6d3b3', '#f0c8a4', '#e8b78e', '#d9a077', '#b97b56']
const hairColours = [
  '#1f1722',
  '#3b2420',
  '#5a3425',
  '#8a4f2a',
  '#c98b4a',
  '#e5c078',
  '#7b3f5e',
  '#4a5a8a',
  '#b5483a',
]
const clothes = [
  { colour: '#5b7fe0', shade: '#3552a6' },
  { colour: '#f3a65a', shade: '#bf6b26' },
  { colour: '#57b894', shade: '#2c7d62' },
  { colour: '#e8739b', shade: '#a83a68' },
  { colour: '#8d6bd6', shade: '#573a9c' },
  { colour: '#f7f3ea', shade: '#b9b0c9' },
  { colour: '#4b4763', shade: '#25223a' },
]
const grounds = [
  '#8fb8f0',
  '#f2b28a',
  '#a9dcb5',
  '#f0a6bf',
  '#b7a1ea',
  '#f0d58a',
  '#8ed0d6',
  '#d0a3c8',
]

/** Numbers of the hair styles for men (`short`) and women (`long`). */
const short = [1, 2, 3, 4, 6, 7, 8, 9, 11, 12, 17, 20, 22, 30, 39, 43, 44, 47]
const long = [
  13, 14, 15, 16, 18, 19, 21, 23, 24, 26, 29, 31, 32, 33, 35, 37, 38, 41, 42, 45, 46, 48,
]
const eyes = [2, 4, 6, 8, 9, 10, 12, 14, 16, 18, 20, 21, 23, 24]
const mouths = [
  'happy01',
  'happy02',
  'happy03',
  'happy05',
  'happy06',
  'happy09',
  'happy10',
  'happy12',
  'happy14',
]
/**
 * `shirt` is listed twice so that it takes two of the four slots and turns up about half the time.
 */
const wears: Person['wear'][] = ['shirt', 'shirt', 'suit', 'robe']

function avatar(
  folder: string,
  count: number,
  hair: number[],
  more: (i: number) => Look,
): Picture[] {
  // The seed depends only on the length of the folder's name: 3 * 97 = 291 for nan and 194 for nv.
  // Another folder with a name of two or three letters would repeat one of these sequences.
  const random = seededRandom(folder.length * 97)
  const pick = <T>(list: T[]) => list[Math.floor(random(0, list.length))]
  return Array.from({ length: count }, (_, i) => {
    // Ground and hair both follow the index, yet no pair of them recurs within a folder: 8 grounds
    // and 18 styles repeat together after 72 portraits, 8 and 22 after 88.
    const ground = grounds[i % grounds.length]
    // The extras are spread last, so they would win over a picked value of the same name.
    const who: Person = {
      skin: pick(skins),
      hair: hair[i % hair.length],
      hairColour: pick(hairColours),
      eyes: pick(eyes),
      mouth: pick(mouths),
      nose: 1 + Math.floor(random(0, 6)),
      wear: pick(wears),
      cloth: pick(clothes),
      ...more(i),
    }
    return {
      path: `static1/AIHead/${folder}/${i + 1}.jpg`,
      width: 220,
      height: 220,
      svg: sheet(
        220,
        220,
        `<rect width="220" height="220" fill="${ground}"/>` +
          circle(110, 110, 130, paint('r', '#ffffff99', '#ffffff00')) +
          figure(who, 0, 0, 220, 220, [-40, 40, 1030, 1030]),
      ),
    }
  })
}

/**
 * The remainders space out the extras. For i = 31 a man gets a beard (31 % 9 = 4) and glasses
 * number 1 + 31 % 5 = 2, in file 32.jpg.
 */
export const avatars = [
  ...avatar('nan', 68, short, (i) => ({
    beard: i % 9 === 4 ? 1 : undefined,
    glasses: i % 7 === 3 ? 1 + (i % 5) : undefined,
  })),
  ...avatar('nv', 73, long, (i) => ({
    blush: i % 3 === 0,
    flowers: i % 8 === 5,
    glasses: i % 11 === 6 ? 3 : undefined,
  })),
]
