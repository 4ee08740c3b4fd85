/*
 * Builds the weekly, total and charm rankings in one handler, which picks a function from `scores`
 * and uses it to filter, sort and display. Nothing is stored: each request calculates the ranking
 * from `players`. The weekly scores of robots follow from their creation numbers, so they don't
 * change between requests.
 */
import type { RankEntry, RankSelf } from '../../src/records'
import { service } from '../accounts'
import { doneThisWeek } from '../progress'
import { type Player, players, type Routes } from '../world'

const places = 50
/** Number of robots in the ranking. The other places are left for real players. */
const rankedRobots = 35

/** Position of a robot in the order of creation, from 1. The operator's own account has 0. */
const creationNumber = (robot: Player): number =>
  robot.record.userBase.tolvaneId - service.record.userBase.tolvaneId

/**
 * `service` needs its own test because its number, 0, would pass the limit. With 35 robots at
 * most, at least 15 of the 50 places remain.
 */
const isRanked = (player: Player): boolean =>
  !player.isBot || (player !== service && creationNumber(player) <= rankedRobots)

/**
 * As 7 and 30 have no common factor, 30 robots in a row get 30 different scores from 1 to 30:
 * robot 1 has 8, robot 5 has 6 and robot 30 has 1.
 */
const gamesOfWeek = (player: Player): number =>
  player.isBot ? 1 + ((creationNumber(player) * 7) % 30) : doneThisWeek(player, 'game')

const scores = {
  week: gamesOfWeek,
  total: ({ record }: Player) => record.userOutcome.totalNum,
  charm: ({ record }: Player) => record.userAsset.charmNum,
}

const face = ({ record: { userBase } }: Player) => ({
  user_id: userBase.tolvaneId,
  nick_name: userBase.nickName,
  portrait: userBase.cdnPortraitUrl,
})

export const ranks: Routes = {
  's/ranklist': ({ params, player }) => {
    const isCharm = params.type === '1'
    // Charm takes precedence: with `type` 1, `timeType` has no effect.
    const count = scores[isCharm ? 'charm' : params.timeType === '3' ? 'week' : 'total']
    // Sorts a new array, so the order of `players` stays as it is. Players with equal scores keep
    // that order, which puts the earlier one ahead.
    const ranked = [...players.values()]
      .filter((one) => isRanked(one) && count(one) > 0)
      .sort((a, b) => count(b) - count(a))
      .slice(0, places)
    // The search covers only the listed places, so 0 stands both for a player without a score and
    // for one below place 50.
    const place = ranked.indexOf(player) + 1
    return {
      rankList: ranked.map((one): RankEntry => ({
        ...face(one),
        [isCharm ? 'charm_total' : 'game_count']: count(one),
      })),
      currentUser: {
        ...face(player),
        position_desc: place ? `第${place}名` : '未上榜',
        week_game_count: scores.week(player),
        total_game_count: scores.total(player),
        charm_total: scores.charm(player),
      } satisfies RankSelf,
    }
  },
}
