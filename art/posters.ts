/*
 * Lays out the pictures that explain the game: long guides, role lists and tutorial pages. SVG
 * text doesn't wrap by itself, so line breaks and heights are computed here from the number of
 * characters. For a guide, each block returns its markup and the height it used, and poster adds
 * these up before it can size the sheet. The other functions work with sizes given by the caller
 * or fixed in the code.
 */
import { gold, line, night, paper, white, type Hue } from './palette'
import type { Role } from './roles'
import { disc, figure, frame } from './shapes'
import { box, circle, edge, icon, paint, path, rays, sheet, text, type Picture } from './svg'

/** Splits Chinese text into lines of up to `letters` characters, plus a punctuation mark. */
const wrap = (words: string, letters: number) =>
  words
    .split('\n')
    .flatMap((part) => part.match(new RegExp(`.{1,${letters}}[，。、；：！？）]?`, 'g')) ?? [''])

/**
 * Lines are 1.55 times the font size apart. An empty line in the words still gives an empty entry
 * in wrap, so it keeps its space.
 */
const lines = (
  words: string,
  x: number,
  y: number,
  size: number,
  letters: number,
  fill: string,
  anchor: 'start' | 'middle' = 'start',
) =>
  wrap(words, letters)
    .map((part, i) => text(part, x, y + i * size * 1.55, size, { fill, anchor }))
    .join('')

/** Draws the head and shoulders of a role in a circle. */
const cameo = (role: Role, x: number, y: number, size: number) =>
  `<clipPath id="cameo-${role.id}-${Math.round(x)}-${Math.round(y)}"><circle cx="${x}" cy="${y}" r="${size / 2}"/></clipPath>` +
  circle(x, y, size / 2 + 4, gold.main) +
  `<g clip-path="url(#cameo-${role.id}-${Math.round(x)}-${Math.round(y)})">${circle(x, y, size / 2, paint('v', role.hue.deep, role.hue.main))}${figure(role.who, x - size / 2, y - size / 2, size, size, [-130, -190, 1240, 1240])}</g>`

/**
 * The variants have no tag field; drawBlock tells them apart by the keys present. A new variant
 * needs a key of its own that is tested before the code reads say.
 */
export type Block =
  | { head: string; hue?: Hue }
  | { say: string }
  | { role: Role; say: string }
  | { sign: string; hue?: Hue; name: string; say: string }
  | { steps: [sign: string, name: string][] }

const bodySize = 28

/**
 * The height returned includes the gap to the next block. Too small a number would make the
 * following block overlap this one.
 */
function drawBlock(block: Block, y: number): [svg: string, height: number] {
  if ('head' in block) {
    const hue = block.hue ?? gold
    return [
      path(`M60 ${y + 46}H190M560 ${y + 46}H690`, 'none', edge(hue.deep, 3)) +
        circle(206, y + 46, 6, hue.deep) +
        circle(544, y + 46, 6, hue.deep) +
        text(block.head, 375, y + 46, 40, { fill: hue.dark, font: 'serif' }),
      100,
    ]
  }
  if ('steps' in block) {
    // Shares 630 units equally. Three steps are 210 apart, centred at x 165, 375 and 585.
    const step = 630 / block.steps.length
    return [
      block.steps
        .map(([sign, name], i) => {
          const x = 60 + step * (i + 0.5)
          // The arrow belongs to the step it points at, so the first step has none.
          const arrow = i
            ? path(`M${x - step / 2 - 8} ${y + 54}l14 12l-14 12`, 'none', edge(gold.deep, 6))
            : ''
          return (
            arrow +
            circle(x, y + 66, 46, night.indigo, edge(gold.main, 4)) +
            icon(sign, x, y + 66, 58, gold.light) +
            text(name, x, y + 142, 26, { fill: paper.ink })
          )
        })
        .join(''),
      190,
    ]
  }
  const beside = 'role' in block || 'sign' in block
  // Text beside a picture starts at x 196 and 16 characters of 28 end near 644, which leaves room
  // inside the box for one more punctuation mark.
  const letters = beside ? 16 : 21
  // Must use the same letters and size as the call to lines, or the box won't match its text.
  // Three lines come to 130.2.
  const height = wrap(block.say, letters).length * bodySize * 1.55
  if (!beside) return [lines(block.say, 66, y + 24, bodySize, letters, paper.ink), height + 26]
  const name = 'role' in block ? block.role.name : block.name
  const hue = 'role' in block ? block.role.hue : (block.hue ?? gold)
  // At least 156, so that the round picture centred at y + 78 fits. One line of text would need
  // only 129.4, three lines need 216.2.
  const full = Math.max(height + 86, 156)
  return [
    box(44, y, 662, full, 22, white, `stroke="${hue.main}" stroke-width="3"`) +
      ('role' in block
        ? cameo(block.role, 118, y + 78, 108)
        : `<svg x="64" y="${y + 24}" width="108" height="108" viewBox="0 0 100 100">${disc(hue, icon(block.sign, 50, 50, 58, white))}</svg>`) +
      text(name, 196, y + 38, 32, { fill: hue.deep, anchor: 'start' }) +
      lines(block.say, 196, y + 84, bodySize, letters, paper.ink),
    full + 18,
  ]
}

/** A long parchment for the game guides. Its height depends on its blocks. */
export function poster(file: string, heading: string, blocks: Block[]): Picture {
  // The first block starts below the heading, which is centred at y 88.
  let y = 150
  let body = ''
  for (const block of blocks) {
    const [svg, height] = drawBlock(block, y)
    body += svg
    y += height
  }
  // Rounded because text heights are fractions, while the picture needs whole pixels. The 50 is
  // the bottom margin.
  const height = Math.round(y + 50)
  return {
    path: file,
    width: 750,
    height,
    svg: sheet(
      750,
      height,
      box(0, 0, 750, height, 0, paint('v', paper.light, paper.main)) +
        frame(750, height, gold.deep) +
        text(heading, 375, 88, 54, { font: 'serif', fill: night.plum, spacing: 4 }) +
        body,
    ),
  }
}

/** A column with the roles in the order in which they act. */
export function order(file: string, heading: string, roles: Role[], height: number): Picture {
  // Rows shrink to fit but grow no further than 110. With height 1000, ten roles get 89 each,
  // while five stay at 110 and leave space below.
  const step = Math.min(110, (height - 110) / roles.length)
  return {
    path: file,
    width: 230,
    height,
    colours: 128,
    svg: sheet(
      230,
      height,
      box(3, 3, 224, height - 6, 20, paint('v', night.indigo, night.deep), edge(gold.main, 4)) +
        text(heading, 115, 44, 32, { fill: gold.light, font: 'serif' }) +
        roles
          .map((role, i) => {
            const y = 84 + step * (i + 0.5)
            return (
              cameo(role, 54, y, Math.min(62, step - 14)) +
              text(role.name, 96, y, role.name.length > 4 ? 23 : 27, {
                fill: white,
                anchor: 'start',
              })
            )
          })
          .join(''),
    ),
  }
}

/** One picture of the tutorial: a scene at the top, two or three lines of text below. */
export function lesson(
  file: string,
  heading: string,
  say: string,
  scene: string,
  hue: Hue = gold,
  tap = '点一下继续',
): Picture {
  // The text panel has fixed places. Lines of say are 58.9 apart from y 1034, so a fourth would
  // land at about 1211, on top of the prompt at 1212. The click icon is set by the length of tap:
  // five characters put it at x 281.
  return {
    path: file,
    width: 750,
    height: 1334,
    svg: sheet(
      750,
      1334,
      box(0, 0, 750, 1334, 0, paint('v', night.deep, night.plum, night.indigo)) +
        `<g opacity=".1">${rays(375, 520, 900, 20, hue.main)}</g>` +
        circle(375, 520, 400, paint('r', `${hue.main}88`, `${hue.main}00`)) +
        scene +
        box(40, 930, 670, 330, 30, paint('v', paper.light, paper.main), edge(gold.main, 6)) +
        box(175, 884, 400, 92, 46, paint('v', gold.light, gold.main, gold.deep), edge(line, 5)) +
        text(heading, 375, 928, 44, { font: 'serif', fill: paper.ink }) +
        lines(say, 375, 1034, 38, 16, paper.ink, 'middle') +
        icon('click', 375 - 14 * tap.length - 24, 1212, 36, gold.deep) +
        text(tap, 375, 1212, 28, { fill: gold.dark }),
    ),
  }
}

/** Draws the people of several roles side by side. */
export const group = (roles: Role[], y = 330, size = 300) => {
  // Figures overlap more as their number grows, so the row stays within 700. At size 300 two roles
  // are 216 apart and five are 100 apart. The Math.max avoids a division by zero for a single
  // role.
  const gap = Math.min(size * 0.72, (700 - size) / Math.max(1, roles.length - 1))
  const left = 375 - (gap * (roles.length - 1)) / 2
  return roles
    .map((role, i) => figure(role.who, left + i * gap - size / 2, y, size, size * 1.25))
    .join('')
}

export const medals = (signs: [sign: string, hue: Hue][], y = 520, size = 190, middle = 375) =>
  signs
    .map(([sign, hue], i) => {
      // Unlike group, this doesn't shrink to fit. With the defaults three medals start at x 66,
      // 280 and 494, while four would take 832 and run over the 750 wide page.
      const x = middle + (i - (signs.length - 1) / 2) * (size + 24) - size / 2
      return `<svg x="${x}" y="${y - size / 2}" width="${size}" height="${size}" viewBox="0 0 100 100">${disc(hue, icon(sign, 50, 50, 60, white))}</svg>`
    })
    .join('')
