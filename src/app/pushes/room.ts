/*
 * Chooses, by event name, what each room push does to the open game. Most entries hand the frame
 * straight to a room function, while those wrapped in `whenOk` pass on its content.
 */
import {
  type GameOverRes,
  received,
  type StorytellerStatus,
  type StorytellerVoteRound,
  type VoteRequest,
} from '@/records'
import { showPushedMessages } from '@/room/session/messages'
import { pushedStatus } from '@/room/session/newStatus'
import { handleResultOnce } from '@/room/session/nextGame'
import { applyStoryteller } from '@/room/storyteller/status'
import { onPrivateMessage } from '@/room/storyteller/talks/talks'
import { takeVotes } from '@/room/storyteller/votes/votes'
import { useGame } from '@/store'
import { type Handlers, whenOk } from './handler'

const voteEvent = 'OstravelGameVoteDataRequest'
const voteRequest = JSON.stringify({
  type: voteEvent,
  event: voteEvent,
  content: 'ping',
} satisfies VoteRequest)

/**
 * Keyed by `gameResult`. A result without an entry is still handled, but plays no sound.
 */
const resultSounds: Readonly<Record<string, string>> = {
  0: 'bad_success.mp3',
  1: 'good_success.mp3',
}
const soundDelay = 1000

export const roomPushes: Handlers = {
  TolvaneGameMsgResponse: showPushedMessages,
  OstravelGameMsgResponse: showPushedMessages,
  TolvaneGameOverResponse: whenOk((sent) => {
    const result = received<GameOverRes>(sent)
    const sound = resultSounds[result.gameResult]
    // `handleResultOnce` must stay first: after the sound check, a result without a sound would
    // never be handled. A repeated result stops here, so its sound doesn't play twice.
    if (!handleResultOnce(result) || !sound) return
    const clip = { src: `/static/static1/audio/${sound}` }
    setTimeout(() => useGame().pushWaitPlayAudio(clip), soundDelay)
  }),
  OstravelGameOverResponse: whenOk((sent) => void handleResultOnce(received<GameOverRes>(sent))),
  // Not wrapped in `whenOk`, because `pushedStatus` needs the code itself, as a number.
  OstravelGameStatusResponse(data, { code }, socket) {
    const status = pushedStatus<StorytellerStatus>({ code: Number(code), data })
    if (!status) return
    applyStoryteller(status, {
      // Asks on the same socket that brought the status.
      askForVotes: () => socket.send(voteRequest),
      isPush: true,
    })
  },
  OstravelGameVoteDataResponse: whenOk((rounds) =>
    takeVotes(received<StorytellerVoteRound[]>(rounds)),
  ),
  event_game_talk: onPrivateMessage,
}
