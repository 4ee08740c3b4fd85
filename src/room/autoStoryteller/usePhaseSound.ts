import { computed, ref, watch } from 'vue'
import { $API } from '@/api'
import { AutoStorytellerPhase as Phase, isAccepted } from '@/records'
import { phaseKey } from '@/room/session/useMove'
import { useIsStatusFresh } from '@/room/session/useIsStatusFresh'
import { useTimers } from '@/utils/timers'
import { playStorySounds } from '@/room/storyteller/sounds'
import { useOnMicrophoneAvailable } from '@/room/voice/useOnMicrophoneAvailable'
import { useRoomVoice } from '@/room/voice/useRoomVoice'
import { toastNoReply } from '@/server/request'
import { useGame } from '@/store'
import { narration, narrationDelay } from './narration'
import { announcementTimeOfPhase, isSpeaker } from './speeches'

/** Phases in which everybody except the evil players is muted and hears nobody. */
const evilOnlyPhases: readonly number[] = [
  Phase.roleBoard,
  Phase.roleDeal,
  Phase.firstPoison,
  Phase.firstInformation,
  Phase.firstMagicBook,
  Phase.nightActions,
  Phase.nightInformation,
]

/**
 * Effect of a phase on microphones; in `evilOnlyPhases`, only on those of evil players. "closes":
 * the microphone closes, but can be opened again. "may open": it can be opened. "locked": it closes
 * and can't be opened.
 */
const microphoneRules: Readonly<Record<number, 'closes' | 'may open' | 'locked'>> = {
  [Phase.firstPoison]: 'closes',
  [Phase.firstInformation]: 'may open',
  [Phase.firstMagicBook]: 'may open',
  [Phase.dawn]: 'locked',
  [Phase.freeTalk]: 'closes',
  [Phase.lastTalk]: 'closes',
  [Phase.vote]: 'locked',
  [Phase.execution]: 'locked',
  [Phase.nightActions]: 'closes',
  [Phase.nightInformation]: 'may open',
}

/** A speech after a nomination is announced only if it has more time left than this, in s. */
const minAnnouncedSpeech = 10

/** Controls who can speak and hear in each phase, and plays the narration. */
export const usePhaseSound = () => {
  const game = useGame()
  const isMicrophoneLocked = ref(false)
  /** Whether the speaker is still being announced. */
  const ifAudioPlay = ref(false)

  const isOwnTurn = () => !game.bolSpectator && isSpeaker(game.gameSelf?.userGame?.seqId)
  const voice = useRoomVoice({
    isBarred: () => isMicrophoneLocked.value || game.bolSpectator,
    isTurnToSpeak: () => !isMicrophoneLocked.value && isOwnTurn(),
  })
  const after = useTimers()
  let planned: (() => void)[] = []
  const plan = (ms: number, action: () => void) => void planned.push(after(ms, action))

  const unlockAndClose = () => {
    isMicrophoneLocked.value = false
    voice.close()
  }
  const isRunning = () => game.zroom.isStarted === 1
  const isEvil = () => !!game.badPerson && !game.bolSpectator

  /** Whether the page shows the room's current state: only then the microphone opens by itself. */
  const isStatusFresh = useIsStatusFresh()
  const openOnTurn = (orElse?: () => void) => {
    if (isStatusFresh.value && isOwnTurn() && !isMicrophoneLocked.value && !voice.isSay.value)
      void voice.open(orElse)
  }
  watch(isStatusFresh, () => openOnTurn())
  useOnMicrophoneAvailable(openOnTurn)

  const beginTurn = () => {
    isMicrophoneLocked.value = !isOwnTurn()
    openOnTurn()
  }

  const beginSpeeches = (phase: number) => {
    isMicrophoneLocked.value = true
    const isAnnounced = phase === Phase.speeches || game.voteCountDownTime > minAnnouncedSpeech
    const wait = isAnnounced
      ? Math.max(0, announcementTimeOfPhase[phase] - 1000 * game.phaseAge)
      : 0
    const begin = () => {
      ifAudioPlay.value = false
      beginTurn()
    }
    if (!wait) return begin()
    ifAudioPlay.value = true
    plan(wait, begin)
    announce(phase)
  }

  const announce = (phase: number) => {
    const play = () => {
      const clips = narration(phase)
      if (clips.length) playStorySounds(...clips)
    }
    const delay = narrationDelay(phase)
    if (delay) plan(delay, play)
    else play()
  }

  const begin = (phase: number, isEntry: boolean) => {
    planned.forEach((cancel) => cancel())
    planned = []
    ifAudioPlay.value = false
    if (!isRunning() || phase === Phase.waiting) unlockAndClose()
    else if (evilOnlyPhases.includes(phase) && !isEvil()) isMicrophoneLocked.value = true
    else if (microphoneRules[phase] === 'locked') isMicrophoneLocked.value = true
    else if (microphoneRules[phase] === 'closes') unlockAndClose()
    else if (microphoneRules[phase] === 'may open') isMicrophoneLocked.value = false
    if (announcementTimeOfPhase[phase]) beginSpeeches(phase)
    else if (!isEntry) announce(phase)
  }

  const phaseAndTurn = [phaseKey, () => game.talkPlayer, () => game.phase] as const
  watch(phaseAndTurn, ([now, , phase], [before, , last]) => {
    if (phase < 0) return
    if (now !== before) begin(phase, last < 0)
    // Only the speaker has changed: the turn begins now, or when the current announcement ends.
    else if (announcementTimeOfPhase[phase] && !ifAudioPlay.value) beginTurn()
  })

  // Before the first status, the player hears nobody: it may be night, when only evil players talk.
  const hearsAll = computed(
    () => game.phase >= 0 && (!isRunning() || isEvil() || !evilOnlyPhases.includes(game.phase)),
  )
  watch(hearsAll, (all) => (all ? voice.hearAll() : voice.hearNobody()), { immediate: true })

  const currentTurn = () => [phaseKey(), game.talkPlayer].join()
  /** Turn in which a tap has already tried to open the microphone: the next tap ends the turn. */
  let retriedTurn = ''

  /**
   * Called when the player taps the microphone in the player's own turn: ends the speech early. If
   * others don't hear the player, first tries to reopen the microphone.
   */
  const overSay = async () => {
    const turn = currentTurn()
    if (!voice.isHeard() && retriedTurn !== turn) {
      retriedTurn = turn
      // First try to reopen the microphone. The promise resolves only if that fails. If the
      // microphone opens, this function stops here, and the speech goes on.
      if (voice.isSay.value) voice.close()
      await new Promise<void>(openOnTurn)
      if (turn !== currentTurn() || isMicrophoneLocked.value) return
    }
    isMicrophoneLocked.value = true
    const phase = phaseKey()
    const { gameId: gId } = game
    const reply = await $API.gameC
      .submitAction({ gId, actionType: 'ostravelvover' })
      .catch(() => undefined)
    // If the server hasn't accepted the end of the speech, let the player speak on.
    if (isAccepted(reply) || phase !== phaseKey() || !isOwnTurn()) return
    if (!reply) toastNoReply()
    beginTurn()
  }

  return {
    ...voice,
    isMicrophoneLocked,
    ifAudioPlay,
    overSay,
  }
}
