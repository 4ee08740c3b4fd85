import { computed, effectScope, onScopeDispose, ref, watch } from 'vue'
import { hasMicrophone, toast, useShown, type VoiceEngine } from '@/kit'
import { useGame } from '@/store'
import { ensurePermission, explainPermission } from '@/utils/permission'
import { useTimers } from '@/utils/timers'
import { leaveVoice, stayIn } from './channel'

/** Delays of the two attempts to open the microphone, in ms: phones may ignore the first. */
const microphoneOpenDelays = [100, 500]
/**
 * Delay before the microphone reopens when the player returns to the app, in ms: the phone's audio
 * must start first.
 */
const microphoneReopenDelay = 500
/** Time after which a speaking player is told that no voice channel is joined yet, in ms. */
const joinWarningDelay = 2000

const showDelayToast = () => toast('声网初始化延迟')

const explainNoMicrophone: () => void = async () => {
  if (await hasMicrophone()) explainPermission('microphone')
  else toast('没有找到麦克风')
}

interface VoiceOptions {
  /** Whether speaking is forbidden: then an open microphone closes, and none can be opened. */
  readonly isBarred?: () => boolean
  /** Whether it is the player's turn to speak, in rooms where players speak one after another. */
  readonly isTurnToSpeak?: () => boolean
  readonly onJoined?: () => void
}

const createVoice = ({
  isBarred = () => useGame().bolSpectator,
  isTurnToSpeak = () => false,
  onJoined,
}: VoiceOptions) => {
  const game = useGame()
  const after = useTimers()
  const isShown = useShown()
  const isSay = ref(false)
  const isInterrupted = () => !!game.engine?.isInterrupted()

  let hasEnded = false
  /** Grows whenever the microphone is opened or closed: earlier attempts to open it then stop. */
  let latestChange = 0
  /** Value of `latestChange` for which the permission is being requested; -1 = none. */
  let permissionRequest = -1
  let pendingSteps: (() => void)[] = []
  /** Called if no microphone opens. */
  let onNoMicrophone = explainNoMicrophone
  let stopListening = () => {}

  let setRemoteAudio = (engine: VoiceEngine) => engine.muteAllRemoteAudioStreams(false)
  /** Changes which players are heard, now and in every channel that is joined later. */
  const changeRemoteAudio = (way: typeof setRemoteAudio) => {
    setRemoteAudio = way
    if (game.engine) way(game.engine)
  }

  const listen = (engine: VoiceEngine) => {
    stopListening()
    const listeners = [
      engine.addListener('JoinChannelSuccess', () => {
        // A new channel starts muted: unmute a microphone that the player has opened.
        if (isSay.value || pendingSteps.length) startSpeaking()
        else mute()
        onJoined?.()
      }),
      // The microphone is no longer available: open another one. If the page is hidden, `renew`
      // does that when the player returns.
      engine.addListener('MicrophoneLost', () => isSay.value && isShown.value && startSpeaking()),
      engine.addListener('NoMicrophone', () => {
        if (!isSay.value || !isShown.value || pendingSteps.length) return
        close()
        onNoMicrophone()
      }),
    ]
    stopListening = () => listeners.forEach((stop) => stop())
  }

  /** Joins the voice channel of the open room. */
  const join = () =>
    stayIn(game.roomId, (engine) => {
      if (!hasEnded) listen(engine)
      setRemoteAudio(engine)
    })

  /** Mutes the microphone without changing `isSay`, which the button shows. */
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
    pendingSteps = microphoneOpenDelays.map((ms) => after(ms, () => speak(orElse)))
  }

  /** Opens the microphone. If none opens, calls `orElse`, which by default tells the player why. */
  const open = async (orElse = explainNoMicrophone) => {
    // During the permission request, a headset may become available, which calls `open` again:
    // request the permission only once.
    if (pendingSteps.length || permissionRequest === latestChange || isBarred()) return
    const request = (permissionRequest = ++latestChange)
    const allowed = await ensurePermission('microphone')
    if (request !== latestChange || hasEnded) return
    permissionRequest = -1
    // Continue during a phone call: the microphone is refused now, but opens when the call ends.
    if (!allowed && !isInterrupted()) return void (isShown.value && orElse())
    if (!game.engine) showDelayToast()
    else after(joinWarningDelay, () => isSay.value && !game.inEngineRoom && showDelayToast())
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
    /** Whether the microphone is open and not interrupted, e.g. by a phone call. Not reactive. */
    isHeard: () => isSay.value && !isInterrupted(),
    /**
     * Whether it is the player's turn to speak: then a tap on the speak button ends the speech,
     * even if the microphone is closed.
     */
    isTurnToSpeak: computed(isTurnToSpeak),
    join,
    open,
    close,
    mute,
    /** Reopens the microphone if the system closed it while the page was hidden. */
    renew: () => after(microphoneReopenDelay, () => isSay.value && capture()),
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
 * Connects a room page with the voice channel and the player's microphone. When the page closes,
 * leaves the channel, unless the room is minimised.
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
     * Call when the room is minimised: the player stays in the channel, and the microphone stays
     * open if it was. The returned function closes the microphone.
     */
    keepChannel() {
      outlivesPage = true
      return () => voiceScope.stop()
    },
  }
}

export type RoomVoice = ReturnType<typeof useRoomVoice>
