import { computed, onScopeDispose, watch } from 'vue'
import { $API } from '@/api'
import { onHide, onShow, vibrate } from '@/kit'
import { isAccepted, TeamVotePhase } from '@/records'
import { tellNoAnswer } from '@/server/request'
import { useGame } from '@/store'
import { useDelay } from '@/utils/timers'
import { useIsRoomFresh } from '@/room/session/useIsRoomFresh'
import { useMicrophoneChange } from '@/room/voice/useMicrophoneChange'
import type { RoomVoice } from '@/room/voice/useRoomVoice'
import { captainPhaseKey, isSpeechPhase } from './phases'
import { playLines } from './voiceLines'

const reactionTime = 300
const checkInterval = 5000

/**
 * Who speaks when: in the turns of a team-vote game the speaker's microphone opens by itself, the
 * others hear only him and he hears nobody. Otherwise everybody hears everybody.
 */
export const useSpeakingTurns = (voice: RoomVoice) => {
  const game = useGame()
  const reaction = useDelay()
  const isRoomFresh = useIsRoomFresh()

  const inTurns = computed(() => isSpeechPhase(game.phase))
  const isMyTurn = computed(
    () => inTurns.value && !game.bolSpectator && game.gameSelf?.userGame?.seqId === game.videoSeqId,
  )

  const turnKey = () => [captainPhaseKey(), game.videoSeqId].join()
  /** The turn that the player was called to: a channel that is joined late calls him no second time. */
  let notifiedTurn = ''
  /** The own turn in which he was silent, and tapped. */
  let retriedTurn = ''
  const notifyPlayer = () => {
    const turn = turnKey()
    if (turn === notifiedTurn) return
    notifiedTurn = turn
    playLines('dd.mp3')
    vibrate('long')
  }

  /** Nobody is heard who doesn't see the room: he gets the word when he is back. */
  const startSpeech = (orElse?: () => void) => {
    game.setIsBanned(false)
    if (voice.isSay.value || !isRoomFresh.value) return
    notifyPlayer()
    void voice.open(orElse)
    voice.hearNobody()
  }

  const listenToSpeaker = () => {
    voice.close()
    voice.hearOnly(Number(game.toSayTolvaneId))
    game.setIsBanned(true)
  }

  const applyTurn = () => {
    reaction.cancel()
    if (inTurns.value) {
      game.setIsBanned(true)
      reaction.start(reactionTime, () => (isMyTurn.value ? startSpeech() : listenToSpeaker()))
      return
    }
    notifiedTurn = retriedTurn = ''
    voice.hearAll()
    voice.close()
    if (game.gameStatus === TeamVotePhase.knifePick) game.setIsBanned(true)
  }
  // Each captain's proposal has speeches of its own.
  watch([() => game.gameStatus, () => game.currentCaptain, () => game.videoSeqId], applyTurn, {
    immediate: true,
  })
  // Who has ended his speech stays silent.
  const resume = (orElse?: () => void) => isMyTurn.value && !game.isBanned && startSpeech(orElse)
  watch(isRoomFresh, (sees) => {
    if (sees) resume()
    else notifiedTurn = ''
  })
  useMicrophoneChange(resume)

  // A microphone that was opened late must not stay open in somebody else's turn.
  let check: ReturnType<typeof setInterval> | undefined
  const stopCheck = () => clearInterval(check)
  onShow(() => {
    stopCheck()
    check = setInterval(() => {
      if (game.gameStatus === TeamVotePhase.over) stopCheck()
      if (inTurns.value && game.videoSeqId !== '' && !isMyTurn.value) {
        voice.close()
        game.setIsBanned(true)
      }
    }, checkInterval)
  })
  onHide(stopCheck)
  onScopeDispose(stopCheck)

  /** The own turn whose end the server is being told. */
  let endingTurn = ''

  return {
    isMyTurn,
    /** The channel knows nothing of the turn that runs. */
    afterJoin: () => (inTurns.value ? applyTurn() : voice.hearAll()),
    /** Ends the own speech before its time. */
    async overSay() {
      const turn = turnKey()
      if (!voice.isHeard() && retriedTurn !== turn) {
        retriedTurn = turn
        // He may have put his microphone right: the tap ends his speech only if none opens.
        if (voice.isSay.value) voice.close()
        await new Promise<void>(startSpeech)
        if (turn !== turnKey() || game.isBanned) return
      }
      if (endingTurn === turn) return
      endingTurn = turn
      const reply = await $API.game
        .submitAction({
          gId: game.gameId,
          actionType: 'vover',
          lastMId: game.lastGameMsgId,
        })
        .catch(() => undefined)
      if (endingTurn === turn) endingTurn = ''
      if (turn !== turnKey()) return
      if (!reply) tellNoAnswer()
      if (!isAccepted(reply)) return
      voice.close()
      game.setIsBanned(true)
    },
  }
}
