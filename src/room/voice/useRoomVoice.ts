import { computed, effectScope, onScopeDispose, ref, watch } from 'vue'
import { hasMicrophone, toast, useShown, type VoiceEngine } from '@/kit'
import { useGame } from '@/store'
import { ensurePermission, explainPermission } from '@/utils/permission'
import { useTimers } from '@/utils/timers'
import { leaveVoice, stayIn } from './channel'

/** The microphone opens in two steps: phones may swallow the first one. */
const openDelays = [100, 500]
/** A phone that comes back from the background first wakes its sound. */
const resumeDelay = 500
/** Who speaks as soon as he is in a room is heard by then. ms */
const joinTimeout = 2000

const toastDelay = () => toast('声网初始化延迟')

const explainNoMicrophone: () => void = async () => {
  if (await hasMicrophone()) explainPermission('microphone')
  else toast('没有找到麦克风')
}

interface VoiceOptions {
  /** Nobody opens his microphone while this holds, and an open one closes. */
  readonly isBarred?: () => boolean
  /** It is his turn to speak, in rooms where one speaks after another. */
  readonly hasWord?: () => boolean
  readonly onJoined?: () => void
}

const createVoice = ({
  isBarred = () => useGame().bolSpectator,
  hasWord = () => false,
  onJoined,
}: VoiceOptions) => {
  const game = useGame()
  const after = useTimers()
  const isShown = useShown()
  const isSay = ref(false)
  const isInterrupted = () => !!game.engine?.isInterrupted()

  let hasEnded = false
  /** Number of the newest opening or closing of the microphone: it outdates those before. */
  let latestChange = 0
  /** The opening that waits for the permission. */
  let permissionRequest = -1
  let pendingSteps: (() => void)[] = []
  /** What follows when no microphone opens. */
  let onNoMicrophone = explainNoMicrophone
  let stopListening = () => {}

  let setRemoteAudio = (engine: VoiceEngine) => engine.muteAllRemoteAudioStreams(false)
  /** Holds for every channel that is joined from now on: nobody hears a word too much. */
  const changeRemoteAudio = (way: typeof setRemoteAudio) => {
    setRemoteAudio = way
    if (game.engine) way(game.engine)
  }

  const listen = (engine: VoiceEngine) => {
    stopListening()
    const listeners = [
      engine.addListener('JoinChannelSuccess', () => {
        // A channel begins in silence: whoever has pressed the button meanwhile is heard from now on.
        if (isSay.value || pendingSteps.length) startSpeaking()
        else mute()
        onJoined?.()
      }),
      // While the page is hidden no other one opens: `renew` sees to it.
      engine.addListener('MicrophoneLost', () => isSay.value && isShown.value && startSpeaking()),
      engine.addListener('NoMicrophone', () => {
        if (!isSay.value || !isShown.value || pendingSteps.length) return
        close()
        onNoMicrophone()
      }),
    ]
    stopListening = () => listeners.forEach((stop) => stop())
  }

  /** Joins the channel of the open room. */
  const join = () =>
    stayIn(game.roomId, (engine) => {
      if (!hasEnded) listen(engine)
      setRemoteAudio(engine)
    })

  /** Silences the microphone; the button still shows what the player wants. */
  const mute = () => {
    void game.engine?.muteLocalAudioStream(true)
    void game.engine?.enableLocalAudio(false)
  }

  const stopOpening = () => {
    pendingSteps.forEach((cancel) => cancel())
    pendingSteps = []
  }

  const close = () => {
    latestChange += 1
    stopOpening()
    isSay.value = false
    game.setVolumeSelf(0)
    mute()
  }

  const capture = (orElse = explainNoMicrophone) => {
    onNoMicrophone = orElse
    void game.engine?.enableLocalAudio(true)
    void game.engine?.muteLocalAudioStream(false)
  }

  const speak = (orElse?: () => void) => {
    pendingSteps.shift()
    isSay.value = true
    capture(orElse)
  }

  const startSpeaking = (orElse?: () => void) => {
    stopOpening()
    pendingSteps = openDelays.map((ms) => after(ms, () => speak(orElse)))
  }

  /** Where no microphone opens, the player is told why, or `orElse` follows. */
  const open = async (orElse = explainNoMicrophone) => {
    // Asking opens the microphone for a moment, and a headset that appears with it must not ask again.
    if (pendingSteps.length || permissionRequest === latestChange || isBarred()) return
    const request = (permissionRequest = ++latestChange)
    const allowed = await ensurePermission('microphone')
    if (request !== latestChange || hasEnded) return
    permissionRequest = -1
    // The microphone that a phone call holds opens with the end of the call.
    if (!allowed && !isInterrupted()) return void (isShown.value && orElse())
    if (!game.engine) toastDelay()
    else after(joinTimeout, () => isSay.value && !game.inEngineRoom && toastDelay())
    startSpeaking(orElse)
  }

  watch(isBarred, (barred) => barred && close())

  onScopeDispose(() => {
    hasEnded = true
    close()
    stopListening()
  })

  return {
    isSay,
    /** False also while a phone call silences him. Nothing tells when it changes: ask when it matters. */
    isHeard: () => isSay.value && !isInterrupted(),
    /** The button ends his speech, whether the microphone is open or not. */
    hasWord: computed(hasWord),
    join,
    open,
    close,
    mute,
    /** The system may have taken the microphone away while the page was hidden. */
    renew: () => after(resumeDelay, () => isSay.value && capture()),
    toggle: () => (isSay.value ? close() : void open()),
    hearAll: () => changeRemoteAudio((engine) => engine.muteAllRemoteAudioStreams(false)),
    hearNobody: () => changeRemoteAudio((engine) => engine.muteAllRemoteAudioStreams(true)),
    hearOnly: (uid: number) =>
      changeRemoteAudio((engine) => {
        engine.muteAllRemoteAudioStreams(true)
        engine.muteRemoteAudioStream(uid, false)
      }),
  }
}

/**
 * The room's voice channel and the own microphone. The page leaves the channel when it goes, unless
 * the room goes on in the bubble.
 */
export const useRoomVoice = (options: VoiceOptions = {}) => {
  const voiceScope = effectScope(true)
  const voice = voiceScope.run(() => createVoice(options))!
  let outlivesPage = false
  onScopeDispose(() => {
    if (outlivesPage) return
    voiceScope.stop()
    void leaveVoice()
  })
  return {
    ...voice,
    /**
     * The room goes on without its page: he stays in the channel, and speaks if he did, until the
     * returned function closes his microphone.
     */
    keepChannel() {
      outlivesPage = true
      return () => voiceScope.stop()
    },
  }
}

export type RoomVoice = ReturnType<typeof useRoomVoice>
