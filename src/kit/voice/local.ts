import type { Dial } from './line'
import type { Microphone } from './microphone'

interface Voice {
  readonly uid: number
  readonly volume: number
}

const interval = 500

/** Stands in for the voice service: pages of one browser show each other who speaks, without sound. */
export const dialLocal: Dial = async ({ channel, uid }, { heard }) => {
  const air = new BroadcastChannel(`voice ${channel}`)
  const voices = new Map<number, { volume: number; until: number }>()
  let microphone: Microphone | undefined

  const say = (volume: number) => air.postMessage({ uid, volume } satisfies Voice)
  const talk = setInterval(() => microphone && say(microphone.volume()), interval)
  air.onmessage = ({ data }: MessageEvent<Voice>) => {
    voices.set(data.uid, { volume: data.volume, until: Date.now() + 3 * interval })
  }

  return {
    async send(open) {
      if (microphone && !open) say(0)
      microphone = open
    },
    tune() {},
    speakers() {
      for (const [other, { until }] of voices) if (until < Date.now()) voices.delete(other)
      return heard([...voices.keys()]).map((other) => ({
        uid: other,
        volume: voices.get(other)!.volume,
      }))
    },
    async renewToken() {},
    async hangUp() {
      clearInterval(talk)
      if (microphone) say(0)
      air.close()
    },
  }
}
