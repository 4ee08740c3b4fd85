/*
 * Builds the list of full-screen background pictures that the drawing script encodes. A table maps
 * each path to finished SVG text: most entries call hall or landscape with a set of colours and a
 * seed, and two take drawings made in modules of their own. The calls run while this module loads,
 * so a filter on the command line saves the encoding of a picture but not the building of its SVG.
 * At the end the table is turned into Picture records that share one size.
 */
import { partyHall } from './partyHall'
import { saloon } from './saloon'
import { hall, landscape } from './scenes'
import type { Picture } from './svg'

/**
 * Base colours that greatHall spreads into itself. A change here therefore reaches both views
 * built from greatHall.
 */
const tavern = {
  wall: ['#3a2558', '#2a1a46', '#170e2b'],
  beam: '#1a0f24',
  light: '#f3c969',
  floor: ['#2a1836', '#120a1e'],
}
/**
 * Used twice: as it stands for game/game_bg1, and with empty set to true for home/tavern. Keep the
 * two rooms in step by editing this object and not the calls.
 */
const greatHall = {
  ...tavern,
  glass: ['#1d2358', '#5d4aa8', '#c47a9a'],
  emblem: 'elven-castle',
  table: ['#8a5330', '#4a2818'],
  shelf: ['beer-stein', 'round-bottom-flask', 'brandy-bottle', 'candle-light'],
  seed: 3,
}
/**
 * Shared by game/game_bg2 and gameb/night. The other views with a moon write out their own, so
 * they don't follow a change made here.
 */
const moon = { x: 270, y: 1250, r: 66, colour: '#fff0c4', halo: '#f3c969' }

/**
 * The night and day views of gameb share this skyline, the oak and seed 31, and differ in colours
 * and in the lights. Change the seed in both or in neither.
 */
const village: [string, number, number, number][] = [
  ['viking-church', 130, 120, 16],
  ['medieval-village-01', 420, 150, 24],
  ['windmill', 620, 130, 16],
]

/** Backgrounds of rooms and of the home tab, by path below static1, without extension. */
const views: Record<string, string> = {
  'game/game_bg1': hall(greatHall),
  'home/tavern': hall({ ...greatHall, empty: true }),
  'game/game_bg2': landscape({
    sky: ['#120c2e', '#2b2160', '#6a4a9a', '#d98a8a'],
    stars: 110,
    moon,
    hills: ['#4a3a82', '#33276a', '#241a50', '#191238', '#100b26'],
    skyline: [['elven-castle', 470, 190, 24]],
    windows: '#ffd98a',
    lanterns: '#f3c969',
    seed: 11,
  }),
  'game/game_bg3': landscape({
    sky: ['#061f2c', '#0f4a52', '#3c8a72'],
    stars: 60,
    moon: { x: 270, y: 1246, r: 60, colour: '#eafff0', halo: '#8affc8' },
    hills: ['#1c6058', '#134a48', '#0d3638', '#08272b', '#051a1e'],
    tree: 'pine-tree',
    fireflies: '#e8ff9a',
    seed: 5,
  }),
  'game/game_bg4': landscape({
    sky: ['#1a1445', '#5a2f7a', '#d65f72', '#ffb46a'],
    stars: 30,
    moon: { x: 290, y: 1262, r: 82, colour: '#ffe0a0', halo: '#ffb46a' },
    hills: ['#8a3f6a', '#5c2a5c', '#3d1f4d', '#29163b', '#190e29'],
    skyline: [
      ['galleon', 460, 150, 10],
      ['lighthouse', 640, 140, 16],
    ],
    lanterns: '#ff9a5a',
    seed: 21,
  }),
  'game/game_bg5': landscape({
    sky: ['#08133a', '#14407a', '#3fa0a8', '#b8e8d8'],
    stars: 120,
    hills: ['#a8cfe6', '#6f9cc8', '#48719f', '#2c4d78', '#193252'],
    peaks: ['#5f93c4', '#f2fbff'],
    tree: 'pine-tree',
    fireflies: '#ffffff',
    seed: 8,
  }),
  'game/game_bg6': hall({
    wall: ['#5a1f34', '#3d1428', '#1d0a18'],
    beam: '#22090f',
    light: '#ffb46a',
    floor: ['#3a1220', '#170710'],
    glass: ['#2a0f3a', '#a83a58', '#ffb46a'],
    emblem: 'stone-throne',
    table: ['#7a2a34', '#3d0f1c'],
    seed: 9,
  }),
  'game/game_bg7': landscape({
    sky: ['#2a1050', '#7a2a72', '#f08a5a'],
    stars: 50,
    moon: { x: 290, y: 1256, r: 74, colour: '#ffd0a0', halo: '#ff8a5a' },
    hills: ['#b8584a', '#7d3648', '#552644', '#381a38', '#220f28'],
    skyline: [
      ['pagoda', 440, 170, 20],
      ['shinto-shrine', 140, 120, 16],
    ],
    windows: '#ffe9ad',
    lanterns: '#ff7a5a',
    seed: 14,
  }),
  'game/game_bg8': hall({
    wall: ['#1f3a5c', '#142a48', '#0a1428'],
    beam: '#0a1524',
    light: '#8fd8ff',
    floor: ['#13263f', '#081222'],
    glass: ['#0c1f4a', '#2f7ab8', '#a8e8f0'],
    emblem: 'viking-longhouse',
    table: ['#35587d', '#1a2f4a'],
    shelf: ['book-pile', 'crystal-ball', 'scroll-unfurled'],
    seed: 17,
  }),
  'gameb/night': landscape({
    sky: ['#0b0a26', '#1f1c52', '#4a3f8a', '#7a5fa0'],
    stars: 130,
    moon,
    hills: ['#3a3274', '#2a245c', '#1e1a46', '#151233', '#0d0a22'],
    skyline: village,
    windows: '#ffd98a',
    tree: 'oak',
    fireflies: '#ffe08a',
    seed: 31,
  }),
  'gameb/day': landscape({
    sky: ['#2f74b4', '#5c9fd0', '#8fbcd4', '#f8d8a8'],
    moon: { x: 270, y: 1250, r: 70, colour: '#fff6d0', halo: '#fff0b0' },
    hills: ['#9cc4a0', '#6a9a86', '#4d7f6c', '#356354', '#23473f'],
    skyline: village,
    tree: 'oak',
    seed: 31,
  }),
  'gameH/gameH': saloon,
  'gameE/gameBg': partyHall,
}

/**
 * The key becomes the path: home/tavern gives static1/home/tavern.jpg. The extension also selects
 * the encoder in draw.ts, so gameE/gameBg is written as a PNG and the rest as JPEG. Width and
 * height repeat the size that partyHall.ts sets for its own sheet.
 */
export const backgrounds: Picture[] = Object.entries(views).map(([name, svg]) => ({
  path: `static1/${name}.${name === 'gameE/gameBg' ? 'png' : 'jpg'}`,
  width: 750,
  height: 1624,
  svg,
}))
