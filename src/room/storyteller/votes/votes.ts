import { computed } from 'vue'
import { $API } from '@/api'
import { ImCode, received, type StorytellerVoteRound } from '@/records'
import { phaseKey } from '@/room/session/useMove'
import { useGame } from '@/store'

const seatCount = 12

/** Stores the votes of all rounds, and the nominee of the last vote in the current round. */
export const takeVotes = (rounds: readonly StorytellerVoteRound[]) => {
  const game = useGame()
  game.setVoteRecordList(rounds)
  const current = rounds.filter(({ round }) => round === game.currentRound).at(-1)
  if (!current) return
  // Keep the nominee that the player is just choosing for the next vote.
  if (game.showVoteModal) return
  const nominee = current.voteData.at(-1)?.beVoteSeqId ?? -1
  game.setSelVotePlayer(nominee < seatCount ? (game.gameUserList.user[nominee] ?? null) : null)
}

export const fetchVotes = async () => {
  const game = useGame()
  const { gameId } = game
  const phase = phaseKey()
  const reply = await $API.chat.OstravelGameVoteDataRequest({ gameId }).catch(() => undefined)
  if (game.gameId !== gameId || reply?.code !== ImCode.ok || !Array.isArray(reply.data)) return
  takeVotes(received<StorytellerVoteRound[]>(reply.data))
  game.setVotesReceivedIn(phase)
}

/** Returns the votes of this day, oldest first; [] at night. */
export const todaysVotes = () => {
  const { currentRound, voteRecordList } = useGame()
  if (currentRound % 2) return []
  return voteRecordList.find(({ round }) => round === currentRound)?.voteData ?? []
}

/** Returns the players' portraits by seat; "" for a free seat. */
export const useSeatPortraits = () => {
  const game = useGame()
  return computed(() => game.gameUserList.user.map(({ userBase }) => userBase.cdnPortraitUrl ?? ''))
}
