import { gifts } from '../gifts'
import { medalDesigns } from '../medals'
import { site } from '../site'

/** Grows when the lists below change, so that clients fetch them again. */
export const staticVersion = '1'

const numbers = Array.from({ length: 10 }, (_, seat) => [`${seat}`, `${seat}player`]).flat()

const phaseLines = `game_start set_team qiangzhilun qiangzhilun_fail baohulun team_talk
  leader_sure_team team_vote team_fail team_success team_success_please_task task_success_bgm
  task_success task_fail_bgm task_fail god sel_player god_bgm god_sure_bgm next_god kill_bad_talk
  kill_fail_bgm kill_fail assassinate kill_success good_success bad_success sel_kill fapai dd`

const roleLines = 'ml hld pai mgn ck abl zy zc haoL huaiL'
  .split(' ')
  .flatMap((role) =>
    ['4000-1', '4000-2', '12000-1', '12000-2', '12000-3'].map((take) => `${role}-${take}`),
  )

const sounds: Readonly<Record<string, readonly string[]>> = {
  common: ['clickSound', 'selectSound', 'taskVoteSound'],
  gameMusic: [...numbers, ...phaseLines.split(/\s+/), ...roleLines],
}

/** The files that every client keeps, by folder. */
export function files(): Record<string, string[]> {
  const pictures = {
    gift: gifts().map((gift) => gift.pic_thumb),
    svga: gifts().flatMap((gift) => gift.pic_url || []),
    medal: medalDesigns.flatMap(({ icon }) =>
      [icon, `${icon}-grey`].map((name) => `${site.origin}/content/medal/${name}.png`),
    ),
  }
  const clips = Object.entries(sounds).map(([category, names]) => [
    category,
    names.map((name) => `${site.origin}/content/${category}/${name}.mp3`),
  ])
  return { ...Object.fromEntries(clips), ...pictures }
}
