/*
 * Builds the result settings of a team-vote game: the readers for winner, camp and role are the
 * same for each variant, while times and share kind come from the variant passed in.
 */
import type { ResultKind } from '@/room/result/resultKind'
import { campColour, rolePictures, roles } from './roles'
import type { Variant } from './variant'

const winners = { 1: 'good', 0: 'evil' } as const

/** Reads the winner, the player's camp and the roles from the result of a team-vote game. */
export const teamVoteCamps: Pick<ResultKind, 'winner' | 'isSelfEvil' | 'role'> = {
  winner(gameResult) {
    // Only a missing or empty result ends here; 0 must get past this check, because it means that
    // evil won.
    if ((gameResult ?? '') === '') return undefined
    // A result other than 1 or 0, e.g. 2, gives 'nobody' instead of undefined.
    return gameResult === 1 || gameResult === 0 ? winners[gameResult] : 'nobody'
  },
  isSelfEvil: ({ bolSelfEvil }) => bolSelfEvil,
  role: (id) => ({
    name: roles[id]?.name,
    card: rolePictures.portrait(id),
    portrait: rolePictures.portrait(id),
    colour: roles[id] && `color-mix(in srgb, ${campColour[roles[id].camp]} 50%, #fff)`,
  }),
}

export const teamVoteResult = ({ cardTime, tablePause, shareKind }: Variant): ResultKind => ({
  ...teamVoteCamps,
  hasPrize: true,
  cardTime,
  tablePause,
  tableTime: 10_000,
  share: {
    kind: shareKind,
    game: 'Tolvane',
    cardEvent: 'Tolvane-游戏结束-分享',
    tableEvent: 'Tolvane-游戏结算-分享',
  },
})
