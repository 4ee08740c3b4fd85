import { onScopeDispose, ref } from 'vue'
import { $API } from '@/api'
import { agoraAppId } from '@/config'
import { createVoiceEngine, toast, type Speaker, type VoiceEngine } from '@/kit'
import { ApiErrno } from '@/records'
import { useGame } from '@/store'
import { ensurePermission, explainPermission } from '@/utils/permission'
import { ownProfile } from '@/account/profile'
import { useDelay, useTimers } from '@/room/frame/timers'

/** The microphone opens in two steps: phones may swallow the first one. */
const openSteps = [100, 500]
const volumeInterval = 1000
const tokenRetry = 5000

const ownId = () => ownProfile()?.userBase.tolvaneId ?? 0

/** Empty when the server refuses one; undefined when it gave no answer. */
const askToken = async (channelName: string) => {
  const reply = await $API.user.getAgoraToken({ uid: ownId(), channelName }).catch(() => undefined)
  return reply && (reply.error.errno === ApiErrno.ok ? (reply.accessToken ?? '') : '')
}

/**
 * The room's voice channel and the own microphone. The engine outlives the page; the page listens
 * to it while it lives and leaves the channel when it goes.
 */
export const useRoomVoice = ({ onJoined }: { onJoined?: () => void } = {}) => {
  const game = useGame()
  const after = useTimers()
  const rejoin = useDelay()
  const isSay = ref(false)

  let gone = false
  /** Number of the newest request to join: it outdates those before. */
  let latestJoin = 0
  /** The same for opening and closing the microphone. */
  let latest = 0
  let pending: (() => void)[] = []
  let listening: (() => void)[] = []

  const takeVolumes = (speakers: readonly Speaker[]) => {
    if (speakers.length === 1 && speakers[0].channelId === '')
      game.setVolumeSelf(speakers[0].volume)
    else game.setVolumeObj(Object.fromEntries(speakers.map(({ uid, volume }) => [uid, volume])))
  }

  const forgetVolumes = () => {
    game.setVolumeObj({})
    game.setVolumeSelf(0)
  }

  const listen = (engine: VoiceEngine) => {
    if (listening.length) return
    listening = [
      engine.addListener('JoinChannelSuccess', () => {
        game.setInEngineRoom(true)
        engine.enableAudioVolumeIndication(volumeInterval)
        // Whoever pressed the button meanwhile goes on speaking, now heard by the others.
        const wantsToSpeak = isSay.value
        close()
        if (wantsToSpeak) void open()
        onJoined?.()
      }),
      engine.addListener('LeaveChannel', () => {
        game.setInEngineRoom(false)
        engine.enableAudioVolumeIndication(-1)
        forgetVolumes()
      }),
      engine.addListener('RequestToken', async () => {
        const token = await askToken(`${game.roomId}`)
        if (token) void engine.renewToken(token)
      }),
      engine.addListener('AudioVolumeIndication', takeVolumes),
      engine.addListener('onJoinChannelFailed', (error) => console.warn('no voice', error)),
      engine.addListener('Error', (error) => console.warn('voice engine', error)),
    ]
  }

  const prepare = async () => {
    const engine = game.engine ?? (await createVoiceEngine(agoraAppId))
    if (gone) return
    if (!game.engine) {
      game.bindEngine(engine)
      engine.setParameters('{"che.audio.max_mixed_participants":10}')
      await engine.setChannelProfile('live')
      await engine.setClientRole('broadcaster')
    }
    listen(engine)
    await engine.enableAudio()
    return engine
  }

  /** Joins the channel of the open room, after leaving one that is still joined. */
  const join = async () => {
    const request = ++latestJoin
    const engine = await prepare()
    await engine?.leaveChannel()
    const channel = `${game.roomId}`
    const token = await askToken(channel)
    if (!engine || gone || request !== latestJoin) return
    if (token) await engine.joinChannel({ token, channel, uid: ownId() })
    else if (token === undefined) rejoin.start(tokenRetry, () => void join())
  }

  /** Silences the microphone; the button still shows what the player wants. */
  const mute = () => {
    void game.engine?.muteLocalAudioStream(true)
    void game.engine?.enableLocalAudio(false)
  }

  const close = () => {
    latest += 1
    pending.forEach((cancel) => cancel())
    pending = []
    isSay.value = false
    game.setVolumeSelf(0)
    mute()
  }

  const speak = () => {
    pending.shift()
    isSay.value = true
    void game.engine?.enableLocalAudio(true)
    void game.engine?.muteLocalAudioStream(false)
  }

  const open = async () => {
    if (pending.length) return
    const request = ++latest
    const allowed = await ensurePermission('microphone')
    if (request !== latest || gone) return
    if (!allowed) return explainPermission('microphone')
    if (!game.engine) toast('声网初始化延迟')
    pending = openSteps.map((ms) => after(ms, speak))
  }

  onScopeDispose(() => {
    gone = true
    close()
    listening.forEach((stop) => stop())
    void game.engine?.leaveChannel()
    game.setInEngineRoom(false)
    forgetVolumes()
  })

  return {
    isSay,
    join,
    open,
    close,
    mute,
    toggle: () => (isSay.value ? close() : void open()),
    hearAll: () => game.engine?.muteAllRemoteAudioStreams(false),
    hearNobody: () => game.engine?.muteAllRemoteAudioStreams(true),
    hearOnly(uid: number) {
      game.engine?.muteAllRemoteAudioStreams(true)
      game.engine?.muteRemoteAudioStream(uid, false)
    },
  }
}

export type RoomVoice = ReturnType<typeof useRoomVoice>
