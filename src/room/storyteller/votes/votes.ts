import { computed } from 'vue'
import { $API } from '@/api'
import { ImCode, received, type StorytellerVoteRound } from '@/records'
import { phaseKey } from '@/room/session/useMove'
import { useGame } from '@/store'

const seatCount = 12

/** Stores the vote history; the last vote of the current round tells who stands to the vote. */
export const takeVotes = (rounds: readonly StorytellerVoteRound[]) => {
  const game = useGame()
  game.setVoteRecordList(rounds)
  const current = rounds.filter(({ round }) => round === game.currentRound).at(-1)
  if (!current) return
  // Whoever is picking the next nominee keeps his choice.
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
  game.setVotesToldIn(phase)
}

/** The votes of this day, oldest first; there are none at night. */
export const todaysVotes = () => {
  const { currentRound, voteRecordList } = useGame()
  if (currentRound % 2) return []
  return voteRecordList.find(({ round }) => round === currentRound)?.voteData ?? []
}

/** Portraits by seat; none on a free one. */
export const useSeatPortraits = () => {
  const game = useGame()
  return computed(() => game.gameUserList.user.map(({ userBase }) => userBase.cdnPortraitUrl ?? ''))
}
