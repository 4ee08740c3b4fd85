import { $API } from '@/api'
import { agoraAppId, localVoice } from '@/config'
import { createVoiceEngine, type Speaker, type VoiceEngine } from '@/kit'
import { type Id, isAccepted } from '@/records'
import { useGame } from '@/store'
import { ownProfile } from '@/account/profile'

const volumeInterval = 1000
/** Delay before another try to join a channel or to renew its token, in ms. */
const retryDelay = 5000

/** Room whose voice channel the player should be in; undefined = none. */
let wantedRoom: Id | undefined
/** Called before the engine joins a channel, e.g. to mute others from the first moment. */
let onBeforeJoin: (engine: VoiceEngine) => void = () => {}
/** Grows with each request to join or leave a channel: earlier requests then stop. */
let latestRequest = 0
let retryTimer: ReturnType<typeof setTimeout> | undefined

const retry = (step: () => unknown) => {
  clearTimeout(retryTimer)
  retryTimer = setTimeout(step, retryDelay)
}

const ownId = () => ownProfile()?.userBase.tolvaneId ?? 0

/** Resolves with a channel's token; "" if the server refuses, undefined without a reply. */
const askToken = async (channelName: string) => {
  const reply = await $API.user.getAgoraToken({ uid: ownId(), channelName }).catch(() => undefined)
  return reply && (isAccepted(reply) ? (reply.accessToken ?? '') : '')
}

const renew = async (engine: VoiceEngine) => {
  const ownRequest = latestRequest
  const token = await askToken(`${wantedRoom}`)
  if (ownRequest !== latestRequest) return
  if (token) void engine.renewToken(token)
  else if (token === undefined) retry(() => void renew(engine))
}

const storeVolumes = (speakers: readonly Speaker[]) => {
  const game = useGame()
  if (speakers.length === 1 && speakers[0].channelId === '') game.setVolumeSelf(speakers[0].volume)
  else game.setVolumeObj(Object.fromEntries(speakers.map(({ uid, volume }) => [uid, volume])))
}

/** Prepares a new engine. Its listeners stay for all pages, and for minimised rooms. */
const setUp = async (engine: VoiceEngine) => {
  engine.addListener('JoinChannelSuccess', () => {
    // This channel is joined: cancel a retry that the loss of an earlier channel has started.
    clearTimeout(retryTimer)
    useGame().setInEngineRoom(true)
    engine.enableAudioVolumeIndication(volumeInterval)
  })
  engine.addListener('LeaveChannel', () => {
    const game = useGame()
    // The app sets `inEngineRoom` to false before it leaves a channel. If it is still true, the
    // connection to the channel was lost: join again.
    if (game.inEngineRoom) retry(join)
    engine.enableAudioVolumeIndication(-1)
    game.setInEngineRoom(false)
    game.setVolumeObj({})
    game.setVolumeSelf(0)
  })
  engine.addListener('RequestToken', () => void renew(engine))
  engine.addListener('AudioVolumeIndication', storeVolumes)
  engine.addListener('onJoinChannelFailed', (error) => {
    console.warn('joining the voice channel failed', error)
    retry(join)
  })
  engine.addListener('Error', (error) => console.warn('error in the voice engine', error))
  engine.setParameters('{"che.audio.max_mixed_participants":10}')
  await engine.setChannelProfile('live')
  await engine.setClientRole('broadcaster')
}

const initialisedEngines = new WeakSet<VoiceEngine>()

/** Returns the app's only voice engine, ready for the next channel. It isn't bound to a page. */
const readyEngine = async () => {
  const game = useGame()
  const engine = game.engine ?? (await createVoiceEngine(agoraAppId, localVoice))
  if (!initialisedEngines.has(engine)) {
    initialisedEngines.add(engine)
    await setUp(engine)
  }
  game.bindEngine(engine)
  await engine.enableAudio()
  return engine
}

const join = async () => {
  clearTimeout(retryTimer)
  const ownRequest = ++latestRequest
  const isOutdated = () => ownRequest !== latestRequest || wantedRoom === undefined
  const engine = await readyEngine()
  if (isOutdated()) return
  useGame().setInEngineRoom(false)
  await engine.leaveChannel()
  if (isOutdated()) return
  const channel = `${wantedRoom}`
  const token = await askToken(channel)
  if (isOutdated()) return
  if (token === undefined) return retry(join)
  if (!token) return
  onBeforeJoin(engine)
  await engine.joinChannel({ token, channel, uid: ownId() })
}

/**
 * Joins the room's voice channel in place of any other. Tries again if that fails or the channel is
 * lost, but not if the server refuses. Only this function and `leaveVoice` may join or leave
 * channels.
 */
export const stayIn = (zId: Id, beforeJoining: typeof onBeforeJoin) => {
  wantedRoom = zId
  onBeforeJoin = beforeJoining
  return join()
}

/** Leaves the voice channel, and stops all attempts to join one. */
export const leaveVoice = async () => {
  clearTimeout(retryTimer)
  latestRequest += 1
  wantedRoom = undefined
  const game = useGame()
  game.setInEngineRoom(false)
  await game.engine?.leaveChannel()
}
