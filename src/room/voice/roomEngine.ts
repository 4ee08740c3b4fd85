/*
 * Supplies the voice engine from the game store, or creates one if the store has none. An engine
 * not seen before first gets its listeners, the live profile and the broadcaster role; then it is
 * bound to the store and its audio enabled. From then on the listeners write the channel state and
 * the volumes to the store, and fetch a token when the engine requests one.
 */
import { $API } from '@/api'
import { agoraAppId } from '@/config'
import { createVoiceEngine, type Speaker, type VoiceEngine } from '@/kit'
import { isAccepted } from '@/records'
import { useGame } from '@/store'
import { ownProfile } from '@/account/profile'

const volumeInterval = 1000

export const ownId = () => ownProfile()?.userBase.tolvaneId ?? 0

/** Empty when the server refuses one; undefined when it gave no answer. */
export const askToken = async (channelName: string) => {
  const reply = await $API.user.getAgoraToken({ uid: ownId(), channelName }).catch(() => undefined)
  return reply && (isAccepted(reply) ? (reply.accessToken ?? '') : '')
}

const takeVolumes = (speakers: readonly Speaker[]) => {
  const game = useGame()
  // A single entry with an empty channel id is the player's own volume. Any other list, even an
  // empty one, becomes an object keyed by uid: uid 7 with volume 40 gives { 7: 40 }.
  if (speakers.length === 1 && speakers[0].channelId === '') game.setVolumeSelf(speakers[0].volume)
  else game.setVolumeObj(Object.fromEntries(speakers.map(({ uid, volume }) => [uid, volume])))
}

/** What holds whichever page is open, also for a room that hangs in the bubble. */
const tend = async (engine: VoiceEngine) => {
  engine.addListener('JoinChannelSuccess', () => {
    useGame().setInEngineRoom(true)
    engine.enableAudioVolumeIndication(volumeInterval)
  })
  engine.addListener('LeaveChannel', () => {
    const game = useGame()
    engine.enableAudioVolumeIndication(-1)
    game.setInEngineRoom(false)
    // No more volumes arrive after this, so the last ones would otherwise stay in the store.
    game.setVolumeObj({})
    game.setVolumeSelf(0)
  })
  engine.addListener('RequestToken', async () => {
    // The room is read at the time of the request, because this listener outlives the room in
    // which it was added.
    const token = await askToken(`${useGame().roomId}`)
    if (token) void engine.renewToken(token)
  })
  engine.addListener('AudioVolumeIndication', takeVolumes)
  engine.addListener('onJoinChannelFailed', (error) => console.warn('no voice', error))
  engine.addListener('Error', (error) => console.warn('voice engine', error))
  engine.setParameters('{"che.audio.max_mixed_participants":10}')
  await engine.setChannelProfile('live')
  await engine.setClientRole('broadcaster')
}

const tended = new WeakSet<VoiceEngine>()

/** The one voice engine, which outlives the pages, ready for the next channel. */
export const roomEngine = async () => {
  const game = useGame()
  const engine = game.engine ?? (await createVoiceEngine(agoraAppId))
  if (!tended.has(engine)) {
    // Marked before the wait, so that an overlapping call with the same engine doesn't add the
    // listeners twice.
    tended.add(engine)
    await tend(engine)
  }
  game.bindEngine(engine)
  await engine.enableAudio()
  return engine
}
