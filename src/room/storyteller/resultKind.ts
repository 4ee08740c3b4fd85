/*
 * Tells the result panels who won, which role card to show and how long each step lasts. The
 * second object spreads the first and overrides some settings, so a change to the first reaches
 * both kinds of game.
 */
import { useGame } from '@/store'
import type { ResultKind } from '@/room/result/resultKind'
import { paleColours, roleOf, rolePictures } from './roles'

const nobody = 3

/** Settings of the result panels in games without a human storyteller. */
export const autoStorytellerResult: ResultKind = {
  winner(gameResult) {
    // Without a result there is no winner yet, which differs from 'nobody'.
    if (!gameResult) return undefined
    return ({ 2: 'good', 1: 'evil' } as const)[gameResult] ?? 'nobody'
  },
  isSelfEvil: ({ bolSelfBad }) => bolSelfBad,
  role(id) {
    const role = roleOf(id)
    if (!role) return {}
    return {
      name: role.roleName,
      card: rolePictures.card(id),
      portrait: rolePictures.portrait(id),
      colour: paleColours[role.roleType],
    }
  },
  // The storyteller skips the card, and so does everyone if nobody won.
  skipsCard: ({ gameResult }) => useGame().isStoryteller || gameResult === nobody,
  cardTime: 5000,
  tablePause: 100,
  tableTime: 5000,
  endsWithClick: true,
}

export const storytellerResult: ResultKind = {
  ...autoStorytellerResult,
  isSilent: true,
  endsWithClick: false,
  share: {
    kind: 'gameB',
    game: 'Ostravel',
    tableEvent: 'Ostravel(真人说书)-游戏结束-分享',
  },
}
