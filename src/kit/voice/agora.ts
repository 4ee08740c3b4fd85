import type { ILocalAudioTrack } from 'agora-rtc-sdk-ng'
import type { Dial } from './line'
import { type Microphone, voiceVolume } from './microphone'

const atNextTap = (step: () => void) =>
  document.addEventListener('click', step, { once: true, capture: true })

/** Speaks over the Agora service; its SDK is loaded with the first channel. */
export const dialAgora =
  (appId: string): Dial =>
  async ({ token, channel, uid }, { profile, signal, heard, onTokenExpiring, onLost }) => {
    const { default: sdk } = await import('agora-rtc-sdk-ng')
    signal.throwIfAborted()
    sdk.setLogLevel(3)
    const client = sdk.createClient({
      codec: 'vp8',
      ...(profile === 'live' ? { mode: 'live', role: 'host' } : { mode: 'rtc' }),
    })

    const listened = () => {
      const users = client.remoteUsers.filter((user) => user.audioTrack)
      const uids = heard(users.map((user) => Number(user.uid)))
      return users.map((user) => ({ user, on: uids.includes(Number(user.uid)) }))
    }
    const tune = () => {
      for (const { user, on } of listened()) {
        if (on && !user.audioTrack!.isPlaying) user.audioTrack!.play()
        else if (!on) user.audioTrack!.stop()
      }
    }
    const playSilent = () => {
      // One that has failed plays only after a stop.
      for (const { user } of listened()) if (!user.audioTrack!.isPlaying) user.audioTrack!.stop()
      tune()
    }
    // Browsers may keep a page silent until its first tap. The SDK plays again when the finger comes down,
    // which is too early for most.
    sdk.onAutoplayFailed = () => atNextTap(playSilent)
    // After a phone call some iPhones play them again only when they are asked by a tap.
    const resume = () => sdk.resumeAudioContext()
    const followSound = (_: string, before?: string) =>
      before === 'interrupted' && atNextTap(resume)
    client.on('user-published', (user, media) => {
      if (media !== 'audio') return
      client.subscribe(user, media).then(tune, (error) => {
        console.warn('A voice cannot be received:', error)
      })
    })
    client.on('user-unpublished', tune)
    client.on('token-privilege-will-expire', onTokenExpiring)

    const leaveEarly = () => void client.leave().catch(() => {})
    signal.addEventListener('abort', leaveEarly)
    await client.join(appId, channel, token, uid)
    signal.removeEventListener('abort', leaveEarly)
    sdk.on('audio-context-state-changed', followSound)
    client.on('connection-state-change', (state, _, reason) => {
      if (state === 'DISCONNECTED' && reason !== 'LEAVE') onLost(reason)
    })

    let wanted: MediaStreamTrack | undefined
    let sent:
      { source: MediaStreamTrack; copy: MediaStreamTrack; track: ILocalAudioTrack } | undefined
    let work = Promise.resolve()

    const release = () => {
      sent?.track.close()
      sent = undefined
    }
    const update = async () => {
      if (wanted === sent?.source) return
      if (sent) await client.unpublish(sent.track)
      release()
      if (!wanted) return
      // The SDK ends the track that it is given; the microphone itself may stay open.
      const copy = wanted.clone()
      sent = {
        source: wanted,
        copy,
        track: sdk.createCustomAudioTrack({ mediaStreamTrack: copy }),
      }
      await client.publish(sent.track).catch((error) => {
        release()
        throw error
      })
    }

    return {
      send(microphone?: Microphone) {
        wanted = microphone?.track
        // While a copy of it is open, iPhones start no other microphone.
        if (sent?.source.readyState === 'ended') sent.copy.stop()
        const done = work.then(update)
        work = done.catch(() => {})
        return done
      },
      tune,
      speakers: () =>
        listened()
          .filter(({ on }) => on)
          // The SDK's level is (decibels + 100) / 100.
          .map(({ user }) => ({
            uid: Number(user.uid),
            volume: voiceVolume(user.audioTrack!.getVolumeLevel() * 100 - 100),
          })),
      renewToken: (fresh) => client.renewToken(fresh),
      hangUp() {
        sdk.off('audio-context-state-changed', followSound)
        return client.leave().finally(release)
      },
    }
  }
