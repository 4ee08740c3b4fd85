import { computed, ref, watch } from 'vue'
import { $API } from '@/api'
import { AutoStorytellerPhase as Phase, isAccepted } from '@/records'
import { phaseKey } from '@/room/session/useMove'
import { useIsRoomFresh } from '@/room/session/useIsRoomFresh'
import { useTimers } from '@/utils/timers'
import { playStorySounds } from '@/room/storyteller/sounds'
import { useMicrophoneChange } from '@/room/voice/useMicrophoneChange'
import { useRoomVoice } from '@/room/voice/useRoomVoice'
import { tellNoAnswer } from '@/server/request'
import { useGame } from '@/store'
import { narration, narrationDelay } from './narration'
import { isSpeaker, announcementTimes } from './speeches'

/** By night only the evil camp talks, and only it hears that. */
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
 * What a phase does to the microphone of those who may talk in it: it closes and may be opened
 * again, it may be opened, or it stays closed.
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

/** Who comes into the last seconds of a plea gets no announcement. */
const shortestAnnounced = 10

/** Who speaks and who hears whom, phase by phase, and the voice that leads through the game. */
export const usePhaseVoice = () => {
  const game = useGame()
  /** The button does nothing. */
  const isMicrophoneLocked = ref(false)
  /** The speaker is still being announced. */
  const ifAudioPlay = ref(false)

  const isOwnTurn = () => !game.bolSpectator && isSpeaker(game.gameSelf?.userGame?.seqId)
  const voice = useRoomVoice({
    isBarred: () => isMicrophoneLocked.value || game.bolSpectator,
    hasWord: () => !isMicrophoneLocked.value && isOwnTurn(),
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

  /** Nobody is heard who doesn't see the room: he gets the word when he is back. */
  const isRoomFresh = useIsRoomFresh()
  const openOnTurn = (orElse?: () => void) => {
    if (isRoomFresh.value && isOwnTurn() && !isMicrophoneLocked.value && !voice.isSay.value)
      void voice.open(orElse)
  }
  watch(isRoomFresh, () => openOnTurn())
  useMicrophoneChange(openOnTurn)

  const beginTurn = () => {
    isMicrophoneLocked.value = !isOwnTurn()
    openOnTurn()
  }

  const beginSpeeches = (phase: number) => {
    isMicrophoneLocked.value = true
    const isAnnounced = phase === Phase.speeches || game.voteCountDownTime > shortestAnnounced
    const wait = isAnnounced ? Math.max(0, announcementTimes[phase] - 1000 * game.phaseAge) : 0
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
    if (announcementTimes[phase]) beginSpeeches(phase)
    else if (!isEntry) announce(phase)
  }

  const phaseAndTurn = [phaseKey, () => game.talkPlayer, () => game.phase] as const
  watch(phaseAndTurn, ([now, , phase], [before, , last]) => {
    if (phase < 0) return
    if (now !== before) begin(phase, last < 0)
    // Whoever is named during the announcement has the word after it.
    else if (announcementTimes[phase] && !ifAudioPlay.value) beginTurn()
  })

  // Until the first status nobody knows whether it is night.
  const hearsAll = computed(
    () => game.phase >= 0 && (!isRunning() || isEvil() || !evilOnlyPhases.includes(game.phase)),
  )
  watch(hearsAll, (all) => (all ? voice.hearAll() : voice.hearNobody()), { immediate: true })

  const currentTurn = () => [phaseKey(), game.talkPlayer].join()
  /** The own turn in which he was silent, and tapped. */
  let retriedTurn = ''

  /** Ends the own speech before its time. */
  const overSay = async () => {
    const turn = currentTurn()
    if (!voice.isHeard() && retriedTurn !== turn) {
      retriedTurn = turn
      // He may have put his microphone right: the tap ends his speech only if none opens.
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
    // His time still runs: he goes on, and can end it again.
    if (isAccepted(reply) || phase !== phaseKey() || !isOwnTurn()) return
    if (!reply) tellNoAnswer()
    beginTurn()
  }

  return {
    ...voice,
    isMicrophoneLocked,
    ifAudioPlay,
    overSay,
  }
}
