import { $API } from '@/api'
import { agoraAppId, localVoice } from '@/config'
import { createVoiceEngine, type Speaker, type VoiceEngine } from '@/kit'
import { type Id, isAccepted } from '@/records'
import { useGame } from '@/store'
import { ownProfile } from '@/account/profile'

const volumeInterval = 1000
/** ms */
const pause = 5000

/** The room whose voices the player ought to hear, whatever is under way. */
let room: Id | undefined
/** What the room's page has to set before anybody is heard. */
let prepare: (engine: VoiceEngine) => void = () => {}
/** Number of the newest step: it outdates those before. */
let latest = 0
let later: ReturnType<typeof setTimeout> | undefined

const retry = (step: () => unknown) => {
  clearTimeout(later)
  later = setTimeout(step, pause)
}

const ownId = () => ownProfile()?.userBase.tolvaneId ?? 0

/** Empty when the server refuses one; undefined when it gave no answer. */
const askToken = async (channelName: string) => {
  const reply = await $API.user.getAgoraToken({ uid: ownId(), channelName }).catch(() => undefined)
  return reply && (isAccepted(reply) ? (reply.accessToken ?? '') : '')
}

const renew = async (engine: VoiceEngine) => {
  const own = latest
  const token = await askToken(`${room}`)
  if (own !== latest) return
  if (token) void engine.renewToken(token)
  else if (token === undefined) retry(() => void renew(engine))
}

const takeVolumes = (speakers: readonly Speaker[]) => {
  const game = useGame()
  if (speakers.length === 1 && speakers[0].channelId === '') game.setVolumeSelf(speakers[0].volume)
  else game.setVolumeObj(Object.fromEntries(speakers.map(({ uid, volume }) => [uid, volume])))
}

/** What holds whichever page is open, also for a minimised room. */
const tend = async (engine: VoiceEngine) => {
  engine.addListener('JoinChannelSuccess', () => {
    // An older channel may have broken off while this one was asked for.
    clearTimeout(later)
    useGame().setInEngineRoom(true)
    engine.enableAudioVolumeIndication(volumeInterval)
  })
  engine.addListener('LeaveChannel', () => {
    const game = useGame()
    // The service closed it: whoever leaves by himself has said so before.
    if (game.inEngineRoom) retry(join)
    engine.enableAudioVolumeIndication(-1)
    game.setInEngineRoom(false)
    game.setVolumeObj({})
    game.setVolumeSelf(0)
  })
  engine.addListener('RequestToken', () => void renew(engine))
  engine.addListener('AudioVolumeIndication', takeVolumes)
  engine.addListener('onJoinChannelFailed', (error) => {
    console.warn('no voice', error)
    retry(join)
  })
  engine.addListener('Error', (error) => console.warn('voice engine', error))
  engine.setParameters('{"che.audio.max_mixed_participants":10}')
  await engine.setChannelProfile('live')
  await engine.setClientRole('broadcaster')
}

const tended = new WeakSet<VoiceEngine>()

/** The one voice engine, which outlives the pages, ready for the next channel. */
const readyEngine = async () => {
  const game = useGame()
  const engine = game.engine ?? (await createVoiceEngine(agoraAppId, localVoice))
  if (!tended.has(engine)) {
    tended.add(engine)
    await tend(engine)
  }
  game.bindEngine(engine)
  await engine.enableAudio()
  return engine
}

const join = async () => {
  clearTimeout(later)
  const own = ++latest
  const isOutdated = () => own !== latest || room === undefined
  const engine = await readyEngine()
  if (isOutdated()) return
  useGame().setInEngineRoom(false)
  await engine.leaveChannel()
  if (isOutdated()) return
  const channel = `${room}`
  const token = await askToken(channel)
  if (isOutdated()) return
  if (token === undefined) return retry(join)
  if (!token) return
  prepare(engine)
  await engine.joinChannel({ token, channel, uid: ownId() })
}

/**
 * The player hears this room from now on, in place of any other. Nobody else joins a channel or
 * leaves one: what fails or breaks off is joined again by itself.
 */
export const stayIn = (zId: Id, beforeJoining: typeof prepare) => {
  room = zId
  prepare = beforeJoining
  return join()
}

/** The player hears no room any more. */
export const leaveVoice = async () => {
  clearTimeout(later)
  latest += 1
  room = undefined
  const game = useGame()
  game.setInEngineRoom(false)
  await game.engine?.leaveChannel()
}
