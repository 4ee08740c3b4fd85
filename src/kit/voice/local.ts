import { audioContext } from '../sound'
import { withQuery } from '../url'
import type { Dial } from './line'
import { powerOf, voiceVolume } from './microphone'
import { openWorkletNode } from './workletNode'

/** The server closes with this code when the player isn't in the room. */
const notInRoom = 4403
/** ms */
const pause = 1000
/** The server is never silent for so long, unless the line leads nowhere. ms */
const connectionTimeout = 6000
/** Bytes; on a slow network sound is left out rather than late. */
const mostUnsent = 16_000
/** Milliseconds without a frame after which somebody has stopped speaking. */
const silentAfter = 500
/** Share of a frame in the volume that is shown: it evens out half a second. */
const weight = 0.05

/** Speaks over the local server, which passes frames of sound on to all others in the channel. */
export const dialLocal =
  (address: string): Dial =>
  async (ticket, { signal, heard, onLost }) => {
    const radio = await openWorkletNode()
    signal.throwIfAborted()

    let { token } = ticket
    let socket: WebSocket
    let join = () => {}
    let later: ReturnType<typeof setTimeout> | undefined
    let silence: ReturnType<typeof setTimeout> | undefined
    let source: MediaStreamAudioSourceNode | undefined
    const voices = new Map<number, { power: number; heardAt: number }>()

    const listened = () => {
      const since = Date.now() - silentAfter
      for (const [uid, { heardAt }] of voices) if (heardAt < since) voices.delete(uid)
      return heard([...voices.keys()])
    }

    const hear = (message: ArrayBuffer) => {
      const uid = new DataView(message).getUint32(0)
      const frame = new Int16Array(message, 4)
      const power = voices.get(uid)?.power ?? 0
      voices.set(uid, {
        power: power + (powerOf(frame) / 0x8000 ** 2 - power) * weight,
        heardAt: Date.now(),
      })
      // While the page may not sound yet, frames would only pile up.
      const isAwake = audioContext().state === 'running'
      if (isAwake && listened().includes(uid)) radio.port.postMessage({ uid, frame })
    }

    /** A dead line would tell of its end only after a minute. */
    const close = () => {
      clearTimeout(later)
      clearTimeout(silence)
      socket.onclose = socket.onmessage = null
      socket.close()
    }
    const awaitSign = () => {
      clearTimeout(silence)
      silence = setTimeout(() => {
        close()
        connect()
      }, connectionTimeout)
    }
    const connect = () => {
      socket = new WebSocket(withQuery(address, { voice: token }))
      socket.binaryType = 'arraybuffer'
      socket.onopen = join
      socket.onmessage = ({ data }) => {
        awaitSign()
        if (data.byteLength) hear(data)
      }
      socket.onclose = ({ code }) => {
        clearTimeout(silence)
        if (code === notInRoom) onLost('The player is not in the room')
        else later = setTimeout(connect, pause)
      }
      awaitSign()
    }
    // Until a line opens, he speaks to nobody.
    await new Promise<void>((resolve, reject) => {
      join = resolve
      signal.addEventListener('abort', () => {
        close()
        reject(signal.reason)
      })
      connect()
    })

    const release = () => {
      source?.disconnect()
      source = undefined
    }
    radio.port.onmessage = ({ data }: MessageEvent<Int16Array<ArrayBuffer>>) => {
      const isFree = socket.readyState === WebSocket.OPEN && socket.bufferedAmount <= mostUnsent
      if (source && isFree) socket.send(data)
    }

    return {
      async send(microphone) {
        const track = microphone?.track
        if (track === source?.mediaStream.getAudioTracks()[0]) return
        release()
        if (!track) return
        source = audioContext().createMediaStreamSource(new MediaStream([track]))
        source.connect(radio)
      },
      tune() {},
      speakers: () =>
        listened().map((uid) => ({
          uid,
          volume: voiceVolume(10 * Math.log10(voices.get(uid)!.power)),
        })),
      async renewToken(fresh) {
        token = fresh
      },
      async hangUp() {
        release()
        close()
      },
    }
  }
