/*
 * Draws the pictures for invitations from SVG texts: background and frame of the group page, and
 * QR codes that lead to pages of the site. The results are promises of encoded buffers, or
 * undefined for an unknown group picture.
 */
import sharp from 'sharp'
import { renderSVG } from 'uqr'
import { site } from '../site'

/**
 * Returns a sharp pipeline that isn't encoded yet, so that each picture can choose its own format.
 */
const draw = (width: number, height: number, body: string) =>
  sharp(
    Buffer.from(
      `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${body}</svg>`,
    ),
  )

/**
 * 375 is the middle of the 750-wide background, and `y` is the baseline. The text goes into the
 * SVG unescaped, so it must not contain `<` or `&`.
 */
const words = (y: number, size: number, text: string) =>
  `<text x="375" y="${y}" font-size="${size}" font-weight="bold" fill="#fff" text-anchor="middle"
    font-family="Noto Sans CJK SC">${text}</text>`

/** Pictures for the page of the players' group: background, and frame of the QR code. */
const groupPictures: Readonly<Record<string, () => Promise<Buffer>>> = {
  // Twelve rays, each turned 30° further, fill the full circle around (375, 420).
  addGroup_bg: () =>
    draw(
      750,
      1624,
      `<linearGradient id="g" x2="0" y2="1"><stop stop-color="#7d5fe6"/><stop offset="1" stop-color="#2a1c4a"/></linearGradient>
      <rect width="750" height="1624" fill="url(#g)"/>
      <g stroke="#fff" stroke-opacity=".07" stroke-width="60">${Array.from(
        { length: 12 },
        (_, ray) => `<path d="M375 420 L375 -1200" transform="rotate(${ray * 30} 375 420)"/>`,
      ).join('')}</g>
      ${words(250, 78, '官方玩家群')}${words(340, 38, '约局、找车队、领活动奖励')}`,
    )
      .jpeg()
      .toBuffer(),
  erweima: () =>
    draw(
      600,
      600,
      `<rect x="8" y="8" width="584" height="584" rx="56" fill="#fff" stroke="#f3c969" stroke-width="16"/>`,
    )
      .gif()
      .toBuffer(),
}

export const groupPicture = (stem: string) =>
  Object.hasOwn(groupPictures, stem) ? groupPictures[stem]() : undefined

/** Draws an invitation's QR code. `stem` is the invite code, or "group" for the players' group. */
export const qrCode = (stem: string) => {
  // `AB12` leads to `/web/invite?code=AB12`, and `group` to `/web/group`.
  const page = stem === 'group' ? 'group' : `invite?code=${stem}`
  return sharp(Buffer.from(renderSVG(`${site.origin}/web/${page}`, { pixelSize: 16 })))
    .png()
    .toBuffer()
}
