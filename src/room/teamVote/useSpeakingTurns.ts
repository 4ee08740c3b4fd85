import { computed, onScopeDispose, watch } from 'vue'
import { $API } from '@/api'
import { onHide, onShow, vibrate } from '@/kit'
import { isAccepted, TeamVotePhase } from '@/records'
import { toastNoReply } from '@/server/request'
import { useGame } from '@/store'
import { useDelay } from '@/utils/timers'
import { useIsStatusFresh } from '@/room/session/useIsStatusFresh'
import { useOnMicrophoneAvailable } from '@/room/voice/useOnMicrophoneAvailable'
import type { RoomVoice } from '@/room/voice/useRoomVoice'
import { isSpeechPhase, phaseAndCaptain } from './phases'
import { playLines } from './voiceLines'

const reactionTime = 300
const checkInterval = 5000

/**
 * Controls who is heard. While players speak in turns, the speaker's microphone opens
 * automatically, the others hear only the speaker, and the speaker hears nobody. After the turns,
 * the microphone closes, and the player can hear everybody again.
 */
export const useSpeakingTurns = (voice: RoomVoice) => {
  const game = useGame()
  const reactionTimer = useDelay()
  const isStatusFresh = useIsStatusFresh()

  const inTurns = computed(() => isSpeechPhase(game.phase))
  const isMyTurn = computed(
    () => inTurns.value && !game.bolSpectator && game.gameSelf?.userGame?.seqId === game.videoSeqId,
  )

  const turnKey = () => [phaseAndCaptain(), game.videoSeqId].join()
  /**
   * Turn for which a sound and vibration have notified the player. Joining the voice channel later
   * in that turn must not repeat them.
   */
  let notifiedTurn = ''
  /**
   * Turn in which a tap has already tried to reopen the silent microphone: the next tap in that
   * turn only ends the speech.
   */
  let retriedTurn = ''
  const notifyPlayer = () => {
    const turn = turnKey()
    if (turn === notifiedTurn) return
    notifiedTurn = turn
    playLines('dd.mp3')
    vibrate('long')
  }

  /** Starts the player's speech, but only if the page shows the room's current state. */
  const startSpeech = (orElse?: () => void) => {
    game.setIsBanned(false)
    if (voice.isSay.value || !isStatusFresh.value) return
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
    reactionTimer.cancel()
    if (inTurns.value) {
      game.setIsBanned(true)
      reactionTimer.start(reactionTime, () => (isMyTurn.value ? startSpeech() : listenToSpeaker()))
      return
    }
    notifiedTurn = retriedTurn = ''
    voice.hearAll()
    voice.close()
    if (game.gameStatus === TeamVotePhase.assassinationPick) game.setIsBanned(true)
  }
  // Watch the captain, too: each captain's team is discussed in a new round of speeches.
  watch([() => game.gameStatus, () => game.currentCaptain, () => game.videoSeqId], applyTurn, {
    immediate: true,
  })
  // Opens the microphone during the player's turn, unless the player has already ended the speech.
  const resume = (orElse?: () => void) => isMyTurn.value && !game.isBanned && startSpeech(orElse)
  watch(isStatusFresh, (isFresh) => {
    if (isFresh) resume()
    else notifiedTurn = ''
  })
  useOnMicrophoneAvailable(resume)

  // Close the microphone regularly during other players' turns: it may have opened late.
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

  /** Turn whose end is being sent to the server; "" = none. */
  let endingTurn = ''

  return {
    isMyTurn,
    /** Call after joining the voice channel: sets microphone and sound for the current turn. */
    afterJoin: () => (inTurns.value ? applyTurn() : voice.hearAll()),
    /**
     * Ends the player's speech early. If nobody hears the player, the first tap tries to open the
     * microphone, and ends the speech only if that fails.
     */
    async overSay() {
      const turn = turnKey()
      if (!voice.isHeard() && retriedTurn !== turn) {
        retriedTurn = turn
        // `startSpeech` calls its callback only if no microphone opens. Otherwise, this function
        // stops here, and the speech continues.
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
      if (!reply) toastNoReply()
      if (!isAccepted(reply)) return
      voice.close()
      game.setIsBanned(true)
    },
  }
}
