import type { ILocalAudioTrack } from 'agora-rtc-sdk-ng'
import type { Connect } from './connection'
import { type Microphone, voiceVolume } from './microphone'

const atNextTap = (step: () => void) =>
  document.addEventListener('click', step, { once: true, capture: true })

/** Connects to the Agora service. Its SDK is loaded with the first channel. */
export const connectAgora =
  (appId: string): Connect =>
  async ({ token, channel, uid }, { profile, signal, selectHeard, onTokenExpiring, onLost }) => {
    const { default: sdk } = await import('agora-rtc-sdk-ng')
    signal.throwIfAborted()
    sdk.setLogLevel(3)
    const client = sdk.createClient({
      codec: 'vp8',
      ...(profile === 'live' ? { mode: 'live', role: 'host' } : { mode: 'rtc' }),
    })

    const receivedVoices = () => {
      const users = client.remoteUsers.filter((user) => user.audioTrack)
      const uids = selectHeard(users.map((user) => Number(user.uid)))
      return users.map((user) => ({ user, on: uids.includes(Number(user.uid)) }))
    }
    const playHeard = () => {
      for (const { user, on } of receivedVoices()) {
        if (on && !user.audioTrack!.isPlaying) user.audioTrack!.play()
        else if (!on) user.audioTrack!.stop()
      }
    }
    const replaySilent = () => {
      // A voice that failed to play must be stopped before it can play.
      for (const { user } of receivedVoices())
        if (!user.audioTrack!.isPlaying) user.audioTrack!.stop()
      playHeard()
    }
    // Browsers may block sounds until the player taps. Play the voices after the tap: the SDK tries
    // when the finger touches the screen, which is too early for most browsers.
    sdk.onAutoplayFailed = () => atNextTap(replaySilent)
    // After a phone call, some iPhones play the voices again only on a tap.
    const resume = () => sdk.resumeAudioContext()
    const onSoundState = (_: string, before?: string) =>
      before === 'interrupted' && atNextTap(resume)
    client.on('user-published', (user, media) => {
      if (media !== 'audio') return
      client.subscribe(user, media).then(playHeard, (error) => {
        console.warn('A voice cannot be received:', error)
      })
    })
    client.on('user-unpublished', playHeard)
    client.on('token-privilege-will-expire', onTokenExpiring)

    const abortJoin = () => void client.leave().catch(() => {})
    signal.addEventListener('abort', abortJoin)
    await client.join(appId, channel, token, uid)
    signal.removeEventListener('abort', abortJoin)
    sdk.on('audio-context-state-changed', onSoundState)
    client.on('connection-state-change', (state, _, reason) => {
      if (state === 'DISCONNECTED' && reason !== 'LEAVE') onLost(reason)
    })

    let wantedTrack: MediaStreamTrack | undefined
    let published:
      { source: MediaStreamTrack; copy: MediaStreamTrack; track: ILocalAudioTrack } | undefined
    let updates = Promise.resolve()

    const release = () => {
      published?.track.close()
      published = undefined
    }
    const update = async () => {
      if (wantedTrack === published?.source) return
      if (published) await client.unpublish(published.track)
      release()
      if (!wantedTrack) return
      // The SDK ends the track that it gets. Use a copy, so that the microphone can stay open.
      const copy = wantedTrack.clone()
      published = {
        source: wantedTrack,
        copy,
        track: sdk.createCustomAudioTrack({ mediaStreamTrack: copy }),
      }
      await client.publish(published.track).catch((error) => {
        release()
        throw error
      })
    }

    return {
      send(microphone?: Microphone) {
        wantedTrack = microphone?.track
        // iPhones can't open another microphone while a copy of the old one is open.
        if (published?.source.readyState === 'ended') published.copy.stop()
        const done = updates.then(update)
        updates = done.catch(() => {})
        return done
      },
      updateHeard: playHeard,
      speakers: () =>
        receivedVoices()
          .filter(({ on }) => on)
          // The SDK returns the level as (decibels + 100) / 100.
          .map(({ user }) => ({
            uid: Number(user.uid),
            volume: voiceVolume(user.audioTrack!.getVolumeLevel() * 100 - 100),
          })),
      renewToken: (newToken) => client.renewToken(newToken),
      disconnect() {
        sdk.off('audio-context-state-changed', onSoundState)
        return client.leave().finally(release)
      },
    }
  }
