/*
 * Draws cartoon people as SVG fragments. The avatar library supplies the face, and hand-drawn
 * paths in the same coordinates add clothing and headgear. A Person names a garment and a piece of
 * gear by key, and person looks these up and stacks the parts from back to front. The result has
 * no svg element around it, so the caller has to place and scale it.
 */
import { createAvatar } from '@dicebear/core'
import { lorelei } from '@dicebear/collection'
import { circle, edge, paint, path } from './svg'
import { gold, line } from './palette'

/**
 * Choices for the face. Numbers select numbered variants of the lorelei style. Glasses, beard,
 * flowers and blush are left out when unset, while the other fields fall back to a default.
 */
export interface Look {
  /**
   * Written with a leading #, like hairColour. The first character is cut off without a check, so
   * a value without # would lose a digit.
   */
  skin?: string
  hair?: number
  hairColour?: string
  eyes?: number
  brows?: number
  mouth?: string
  nose?: number
  glasses?: number
  beard?: 1 | 2
  flowers?: boolean
  blush?: boolean
}

const skins = ['f6d3b3', 'f0c8a4', 'e8b78e', 'fbdcc4', 'd9a077']
/**
 * Turns 2 into variant02. The cast to never satisfies the library's literal types, so the compiler
 * won't notice a number that has no variant.
 */
const number = (value: number) => `variant${String(value).padStart(2, '0')}` as never

/** Draws a face of 980 x 980. The head covers x 215–730 and y 160–760, the neck ends at y 900. */
function drawFace(look: Look) {
  // The library takes probabilities in percent. Using just 0 and 100 leaves nothing to chance: a
  // feature is shown exactly when it was asked for.
  const chance = (on: unknown) => (on ? 100 : 0)
  const colour = (look.hairColour ?? '#3b2420').slice(1)
  // Lists with a single entry leave the library no choice, and the seed is fixed, so the same Look
  // gives the same face on each run.
  const drawing = createAvatar(lorelei, {
    seed: 'face',
    head: ['variant01'],
    skinColor: [look.skin?.slice(1) ?? skins[0]],
    hair: [number(look.hair ?? 1)],
    hairColor: [colour],
    eyes: [number(look.eyes ?? 2)],
    eyebrows: [number(look.brows ?? 1)],
    eyebrowsColor: [line.slice(1)],
    mouth: [(look.mouth ?? 'happy01') as never],
    nose: [number(look.nose ?? 1)],
    beard: [number(look.beard ?? 1)],
    beardProbability: chance(look.beard),
    glasses: [number(look.glasses ?? 1)],
    glassesProbability: chance(look.glasses),
    hairAccessoriesProbability: chance(look.flowers),
    hairAccessoriesColor: ['f2719c'],
    earringsProbability: 0,
    frecklesProbability: 0,
  }).toString()
  const blush = look.blush
    ? `<g fill="#f0566a" opacity=".45"><ellipse cx="420" cy="560" rx="60" ry="36"/><ellipse cx="690" cy="550" rx="34" ry="32"/></g>`
    : ''
  // Removes everything up to the end of the metadata, including the opening svg tag, and then the
  // closing tag. This relies on the library writing a metadata element; without one the opening
  // tag would stay and the markup would no longer balance. The blush is added last so that it lies
  // over the skin.
  return drawing.replace(/^.*<\/metadata>/s, '').replace(/<\/svg>\s*$/, '') + blush
}

/**
 * Colours of a garment or hat. The usual fill is a gradient from colour to shade. Each drawing
 * sets its own default for trim, and some, such as the shirt, don't use it.
 */
export interface Cloth {
  colour: string
  shade: string
  trim?: string
}

/**
 * Outline attributes shared by most parts, so that face, clothes and hats look drawn with one pen.
 * It is a plain string, which lets the hoods put a fill rule in front of it.
 */
const drawn = edge(line, 14)

/**
 * Common body of shirt, robe and suit. It reaches beyond both sides of the 980 wide face, so a
 * caller's view has to allow for that.
 */
const shoulders = 'M-60 1200C-40 970 120 905 285 850Q470 985 655 842C830 900 990 965 1020 1200Z'

const lapels = 'M258 866Q410 960 482 1200Q560 960 682 856'

/**
 * The keys of this object are the permitted values of Person.wear; adding a garment here extends
 * the type as well.
 */
const clothes = {
  shirt: ({ colour, shade }: Cloth) =>
    path(shoulders, paint('v', colour, shade), drawn) +
    path('M250 862Q470 1040 690 852L655 838Q470 975 285 848Z', shade, drawn),
  // The lapels are one open line stroked twice. The dark stroke of 66 under the trim of 40 leaves
  // an edge of 13 on each side.
  robe: ({ colour, shade, trim = gold.main }: Cloth) =>
    path(shoulders, paint('v', colour, shade), drawn) +
    path(lapels, 'none', edge(line, 66)) +
    path(lapels, 'none', edge(trim, 40)),
  // Shirt front first, then two triangles that meet at (480, 985) as a bow tie in the trim colour.
  suit: ({ colour, shade, trim = '#fff' }: Cloth) =>
    path(shoulders, paint('v', colour, shade), drawn) +
    path('M300 850L480 1200L660 842Q480 960 300 850Z', '#f7f3ea', drawn) +
    path('M480 985L400 935L400 1040ZM480 985L560 935L560 1040Z', trim, drawn),
  // Shoulder plates, breastplate and collar overlap in this order, so each later piece hides the
  // raw edge of the one before.
  armour: ({ colour, shade, trim = gold.main }: Cloth) =>
    path(
      'M-70 1200C-90 980 90 900 250 905L300 1200ZM1030 1200C1050 980 870 900 700 905L650 1200Z',
      paint('v', colour, shade),
      drawn,
    ) +
    path('M215 1200L245 860Q470 1000 695 855L735 1200Z', paint('v', colour, shade), drawn) +
    path('M235 830Q470 965 705 825L715 905Q470 1050 225 910Z', trim, drawn),
  // The collar covers the neckline of the cloak, and the clasp sits on top of both.
  cloak: ({ colour, shade, trim = gold.main }: Cloth) =>
    path(
      'M-70 1200C-60 960 90 850 270 800Q470 1010 670 792C860 850 1010 960 1030 1200Z',
      paint('v', colour, shade),
      drawn,
    ) +
    path('M270 800Q470 1010 670 792L700 870Q470 1095 240 880Z', shade, drawn) +
    circle(470, 1010, 44, trim, drawn),
}

/**
 * The back is painted before the face and the front after the clothes. A piece may have either,
 * both or neither.
 */
type Gear = { back?: (cloth: Cloth) => string; front?: (cloth: Cloth) => string }

/**
 * Silhouette of a hood, also used as the dark lining behind the head. Hood, veil, mask and
 * feathers share it.
 */
const hoodOuter =
  'M495 70C250 70 110 270 120 560C128 760 140 880 60 990Q490 1090 920 990C840 870 850 700 838 520C820 250 715 70 495 70Z'
/**
 * The opening for the face. Joined to hoodOuter in a single path with the even-odd rule it becomes
 * a hole; with the default rule the fill could cover the face.
 */
const hoodFace =
  'M520 262C350 262 280 400 286 560C292 730 400 848 540 850C690 845 768 720 760 540C752 370 670 262 520 262Z'

/**
 * The satisfies clause checks each entry against Gear but keeps the exact keys, from which
 * Person.gear gets its permitted names.
 */
const gear = {
  none: {},
  hood: {
    // Fills the area seen through the opening around the head, which would otherwise show the
    // background.
    back: ({ shade }: Cloth) => path(hoodOuter, shade),
    // The rim is stroked twice along the opening: a wide band in trim, then a thin dark line in
    // its middle. Without a trim the band takes the shade.
    front: ({ colour, shade, trim = shade }: Cloth) =>
      path(hoodOuter + hoodFace, paint('v', colour, shade), `fill-rule="evenodd" ${drawn}`) +
      path(hoodFace, 'none', edge(trim, 26)) +
      path(hoodFace, 'none', edge(line, 8)),
  },
  veil: {
    back: ({ shade }: Cloth) => path(hoodOuter, shade),
    // The second path is a ring between a wider loop and the face opening. It needs the even-odd
    // rule for the same reason as the hood.
    front: ({ colour, shade, trim = '#fff' }: Cloth) =>
      path(hoodOuter + hoodFace, paint('v', colour, shade), `fill-rule="evenodd" ${drawn}`) +
      path(
        `M520 205C300 205 235 400 240 570C246 780 380 890 540 892C740 885 815 730 806 540C798 330 690 205 520 205Z${hoodFace}`,
        trim,
        `fill-rule="evenodd" ${drawn}`,
      ),
  },
  wizard: {
    // The cone is drawn before the brim so that the brim hides its lower edge. Band and star
    // follow on top.
    front: ({ colour, shade, trim = gold.main }: Cloth) =>
      path(
        'M215 300C330 120 380 -40 560 -165C640 -200 700 -130 640 -95C660 40 690 170 765 290Q490 200 215 300Z',
        paint('d', colour, shade),
        drawn,
      ) +
      path(
        'M95 350C250 215 730 200 890 335C800 400 250 420 95 350Z',
        paint('v', colour, shade),
        drawn,
      ) +
      path('M222 290Q490 175 758 278L772 325Q490 225 205 335Z', trim, drawn) +
      path('M470 20l16 34 38 5-28 26 7 38-33-18-33 18 7-38-28-26 38-5z', trim, edge(line, 8)),
  },
  brim: {
    // Here the brim comes after the band and covers the band's lower edge.
    front: ({ colour, shade, trim = gold.main }: Cloth) =>
      path(
        'M240 300C235 60 330 30 430 60Q490 95 560 55C670 25 745 70 745 290Q490 210 240 300Z',
        paint('v', colour, shade),
        drawn,
      ) +
      path('M239 235Q490 140 746 228L746 300Q490 210 240 305Z', trim, drawn) +
      path(
        'M60 330C230 225 760 210 930 310C830 400 640 330 490 330C330 330 180 420 60 330Z',
        paint('v', colour, shade),
        drawn,
      ),
  },
  top: {
    // The gradient runs shade, colour, shade across the hat, which makes the flat shape look
    // round.
    front: ({ colour, shade, trim = gold.main }: Cloth) =>
      path(
        'M270 300L225 -90Q490 -170 765 -95L725 290Q490 215 270 300Z',
        paint('h', shade, colour, shade),
        drawn,
      ) +
      path('M256 190Q490 105 737 180L728 292Q490 212 270 302Z', trim, drawn) +
      path(
        'M120 330Q490 175 865 318Q850 400 490 330Q150 415 120 330Z',
        paint('v', colour, shade),
        drawn,
      ),
  },
  crown: {
    // The three jewels follow the curve of the lower rim, so move them together with the path.
    front: ({ colour, shade, trim = '#e2533f' }: Cloth) =>
      path(
        'M240 300L185 60L335 170L425 0L515 155L640 5L690 170L815 75L755 290Q490 205 240 300Z',
        paint('v', colour, shade),
        drawn,
      ) +
      [
        [330, 240],
        [490, 210],
        [655, 236],
      ]
        .map(([x, y]) => circle(x, y, 26, trim, edge(line, 8)))
        .join(''),
  },
  leaves: {
    // The antlers are the same open path stroked at 50 and then at 26, which leaves a dark edge of
    // 12. The path is written out twice, so change both copies. Seven leaves form an arch: the
    // first sits at (225, 285) turned by -40 degrees, the middle one at (489, 200) turned by 2.
    front: ({ colour, shade, trim = '#8a5a2c' }: Cloth) =>
      path(
        'M250 210C130 130 110 -20 60 -110M150 60C80 40 40 10 0 0M715 200C830 120 850 -30 905 -115M820 50C890 35 930 10 970 -5',
        'none',
        edge(line, 50),
      ) +
      path(
        'M250 210C130 130 110 -20 60 -110M150 60C80 40 40 10 0 0M715 200C830 120 850 -30 905 -115M820 50C890 35 930 10 970 -5',
        'none',
        edge(trim, 26),
      ) +
      [0, 1, 2, 3, 4, 5, 6]
        .map(
          (i) =>
            `<g transform="translate(${225 + i * 88} ${285 - Math.sin((i / 6) * Math.PI) * 85}) rotate(${-40 + i * 14})">${path('M0 40C-60 0 -40 -80 0 -110C40 -80 60 0 0 40Z', i % 2 ? colour : shade, drawn)}</g>`,
        )
        .join(''),
  },
  horns: {
    front: ({ colour, shade }: Cloth) =>
      path(
        'M250 290C90 260 40 90 120 -40C140 90 230 150 350 190ZM640 185C760 150 850 85 865 -45C945 90 890 250 735 275Z',
        paint('v', colour, shade),
        drawn,
      ),
  },
  helm: {
    // The plume goes first so that the shell covers its root. The white stop in the gradient gives
    // the metallic shine.
    front: ({ colour, shade, trim = gold.main }: Cloth) =>
      path(
        'M470 90C430 -80 600 -190 800 -110C700 -100 720 -40 800 -10C690 -10 610 20 540 95Z',
        trim,
        drawn,
      ) +
      path(
        'M190 470C160 200 280 70 490 70C700 70 800 190 795 460L745 430C740 330 690 300 520 300C360 300 300 330 292 480L300 690C240 640 200 560 190 470Z',
        paint('h', colour, '#ffffff', colour, shade),
        drawn,
      ) +
      path('M455 75L535 75L560 300L480 300Z', shade, drawn) +
      path('M200 370Q490 215 790 355L795 410Q500 275 195 425Z', trim, drawn),
  },
  kettle: {
    front: ({ colour, shade, trim = gold.main }: Cloth) =>
      path(
        'M235 300C230 120 330 40 490 40C660 40 755 120 750 290Q490 215 235 300Z',
        paint('h', colour, '#ffffff', colour, shade),
        drawn,
      ) +
      path(
        'M110 350C230 215 770 205 885 335Q880 400 490 325Q120 410 110 350Z',
        paint('v', colour, shade),
        drawn,
      ) +
      path('M475 42L510 42L520 228L468 228Z', trim, drawn),
  },
  toque: {
    // The puffed top is drawn before the band, which hides where the two meet. The creases use the
    // shade.
    front: ({ colour, shade }: Cloth) =>
      path(
        'M255 200C90 170 90 -30 250 -40C290 -180 480 -190 530 -90C620 -180 800 -130 770 0C890 40 860 190 735 195Z',
        paint('v', colour, shade),
        drawn,
      ) +
      path('M250 170Q490 85 740 160L745 300Q490 215 245 310Z', colour, drawn) +
      path(
        'M360 90Q350 20 370 -20M520 60Q525 0 515 -40M650 85Q665 30 655 -5',
        'none',
        edge(shade, 14),
      ),
  },
  scarf: {
    // The knot at the side uses the shade to set it off from the scarf, and the dots use the trim.
    front: ({ colour, shade, trim = '#fff' }: Cloth) =>
      path(
        'M215 400C190 200 300 95 490 95C690 95 770 190 765 330Q560 250 400 290Q270 330 215 400Z',
        paint('v', colour, shade),
        drawn,
      ) +
      path(
        'M225 395C150 400 70 470 40 590C110 560 150 570 170 640C230 560 250 470 225 395Z',
        shade,
        drawn,
      ) +
      [
        [340, 230],
        [450, 170],
        [570, 205],
        [670, 180],
        [520, 260],
        [270, 310],
      ]
        .map(([x, y]) => circle(x, y, 17, trim))
        .join(''),
  },
  turban: {
    // Wrap lines are strokes in the shade, laid over the fill but under the ornament, which
    // therefore hides their crossing.
    front: ({ colour, shade, trim = gold.main }: Cloth) =>
      path(
        'M205 360C120 160 290 10 490 10C700 10 860 150 775 345Q640 250 490 250Q330 255 205 360Z',
        paint('v', colour, shade),
        drawn,
      ) +
      path(
        'M215 310Q420 60 700 60M260 170Q520 130 770 290M420 18Q600 120 640 262',
        'none',
        edge(shade, 16),
      ) +
      path('M490 60C550 120 550 200 490 240C430 200 430 120 490 60Z', trim, drawn),
  },
  halo: {
    // Only a back part, so the head covers the middle of the disc. It ignores the cloth and is
    // gold whatever the person wears.
    back: () =>
      circle(490, 430, 400, '#ffe9ad', 'opacity=".35"') +
      circle(490, 430, 380, 'none', edge(line, 44)) +
      circle(490, 430, 380, 'none', edge(gold.main, 22)),
  },
  circlet: {
    // Takes no trim: colour paints the band and shade paints the stone.
    front: ({ colour, shade }: Cloth) =>
      path('M232 330Q490 215 755 320L755 355Q490 255 232 372Z', colour, drawn) +
      path('M500 215C550 270 550 320 500 360C450 320 450 270 500 215Z', shade, drawn),
  },
  patch: {
    // The strap precedes the patch, so the patch hides the strap where they cross.
    front: ({ colour, shade }: Cloth) =>
      path(
        'M235 360C260 170 380 100 500 100C660 100 750 180 752 320Q490 230 235 360Z',
        paint('v', colour, shade),
        drawn,
      ) +
      path(
        'M238 330C160 330 110 400 90 470L170 460L150 540C210 490 240 420 238 330Z',
        shade,
        drawn,
      ) +
      path('M300 370L760 470', 'none', edge(line, 16)) +
      path('M385 405Q470 380 545 425Q540 520 465 520Q390 500 385 405Z', line),
  },
  mask: {
    back: ({ shade }: Cloth) => path(hoodOuter, shade),
    // The face cloth is painted before the hood, whose edge then covers its ends. That is why the
    // cloth is wider than the opening.
    front: ({ colour, shade, trim = shade }: Cloth) =>
      path('M262 560Q520 520 752 545Q770 740 560 800Q380 790 262 560Z', trim, drawn) +
      path(hoodOuter + hoodFace, paint('v', colour, shade), `fill-rule="evenodd" ${drawn}`) +
      path(hoodFace, 'none', edge(line, 8)),
  },
  feathers: {
    back: ({ shade }: Cloth) => path(hoodOuter, shade),
    // Nine feathers hang along the hem, alternating trim and colour. The first sits at (95, 985)
    // turned by 30 degrees, the middle one at (495, 1035) turned by 2.
    front: ({ colour, shade, trim = '#4d4a66' }: Cloth) =>
      path(hoodOuter + hoodFace, paint('v', colour, shade), `fill-rule="evenodd" ${drawn}`) +
      path(hoodFace, 'none', edge(line, 8)) +
      [0, 1, 2, 3, 4, 5, 6, 7, 8]
        .map(
          (i) =>
            `<g transform="translate(${95 + i * 100} ${985 + Math.sin((i / 8) * Math.PI) * 50}) rotate(${30 - i * 7})">${path('M-60 -60Q-70 60 0 130Q70 60 60 -60Z', i % 2 ? colour : trim, drawn)}</g>`,
        )
        .join(''),
  },
} satisfies Record<string, Gear>

/**
 * Everything person needs. Without gear the head stays bare, and without gearCloth the hat takes
 * the colours of the clothes.
 */
export interface Person extends Look {
  wear: keyof typeof clothes
  cloth: Cloth
  gear?: keyof typeof gear
  gearCloth?: Cloth
}

/** Draws a person from the chest up. Hats reach up to y -200, the chest down to y 1200. */
export function person(who: Person) {
  // The annotation widens the entry to Gear. Without it the compiler would reject back or front on
  // entries that lack them.
  const hat: Gear = gear[who.gear ?? 'none']
  const hatCloth = who.gearCloth ?? who.cloth
  // The order matters: lining behind the head, face, clothes over the end of the neck, then the
  // front of the hat over all of them.
  return (
    (hat.back?.(hatCloth) ?? '') +
    drawFace(who) +
    clothes[who.wear](who.cloth) +
    (hat.front?.(hatCloth) ?? '')
  )
}
