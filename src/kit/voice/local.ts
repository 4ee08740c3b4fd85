import { audioContext } from '../sound'
import { withQuery } from '../url'
import type { Connect } from './connection'
import { powerOf, voiceVolume } from './microphone'
import { openWorkletNode } from './workletNode'

/** Code by which the server closes the connection if the player isn't in the room. */
const notInRoomCode = 4403
/** Delay before reconnecting, in ms. */
const reconnectDelay = 1000
/** Time without data after which the connection is lost, in ms: the server sends more often. */
const connectionTimeout = 6000
/** Limit of unsent data, in bytes. On a slow network, sound is dropped instead of delayed. */
const maxUnsentBytes = 16_000
/** Time without a frame after which a player has stopped speaking, in ms. */
const speakerSilenceTimeout = 500
/** Weight of each new frame in the displayed volume, which is smoothed over about 0.4 s. */
const newestFrameWeight = 0.05

/** Connects to the local server, which sends each player's sound to all others in the channel. */
export const connectLocal =
  (address: string): Connect =>
  async (ticket, { signal, selectHeard, onLost }) => {
    const node = await openWorkletNode()
    signal.throwIfAborted()

    let { token } = ticket
    let socket: WebSocket
    let onJoined = () => {}
    let reconnectTimer: ReturnType<typeof setTimeout> | undefined
    let silenceTimer: ReturnType<typeof setTimeout> | undefined
    let source: MediaStreamAudioSourceNode | undefined
    const voices = new Map<number, { power: number; heardAt: number }>()

    const heardSpeakers = () => {
      const since = Date.now() - speakerSilenceTimeout
      for (const [uid, { heardAt }] of voices) if (heardAt < since) voices.delete(uid)
      return selectHeard([...voices.keys()])
    }

    const receive = (message: ArrayBuffer) => {
      const uid = new DataView(message).getUint32(0)
      const frame = new Int16Array(message, 4)
      const power = voices.get(uid)?.power ?? 0
      voices.set(uid, {
        power: power + (powerOf(frame) / 0x8000 ** 2 - power) * newestFrameWeight,
        heardAt: Date.now(),
      })
      // Drop frames while the sound output is suspended: they would pile up.
      const isAwake = audioContext().state === 'running'
      if (isAwake && heardSpeakers().includes(uid)) node.port.postMessage({ uid, frame })
    }

    /** Closes the socket. Ignores its `close` event, which a lost connection delays by a minute. */
    const close = () => {
      clearTimeout(reconnectTimer)
      clearTimeout(silenceTimer)
      socket.onclose = socket.onmessage = null
      socket.close()
    }
    const restartSilenceTimer = () => {
      clearTimeout(silenceTimer)
      silenceTimer = setTimeout(() => {
        close()
        connect()
      }, connectionTimeout)
    }
    const connect = () => {
      socket = new WebSocket(withQuery(address, { voice: token }))
      socket.binaryType = 'arraybuffer'
      socket.onopen = onJoined
      socket.onmessage = ({ data }) => {
        restartSilenceTimer()
        if (data.byteLength) receive(data)
      }
      socket.onclose = ({ code }) => {
        clearTimeout(silenceTimer)
        if (code === notInRoomCode) onLost('The player is not in the room')
        else reconnectTimer = setTimeout(connect, reconnectDelay)
      }
      restartSilenceTimer()
    }
    // Wait until the connection is open: before that, nobody would hear the player.
    await new Promise<void>((resolve, reject) => {
      onJoined = resolve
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
    node.port.onmessage = ({ data }: MessageEvent<Int16Array<ArrayBuffer>>) => {
      const canSend =
        socket.readyState === WebSocket.OPEN && socket.bufferedAmount <= maxUnsentBytes
      if (source && canSend) socket.send(data)
    }

    return {
      async send(microphone) {
        const track = microphone?.track
        if (track === source?.mediaStream.getAudioTracks()[0]) return
        release()
        if (!track) return
        source = audioContext().createMediaStreamSource(new MediaStream([track]))
        source.connect(node)
      },
      updateHeard() {},
      speakers: () =>
        heardSpeakers().map((uid) => ({
          uid,
          volume: voiceVolume(10 * Math.log10(voices.get(uid)!.power)),
        })),
      async renewToken(newToken) {
        token = newToken
      },
      async disconnect() {
        release()
        close()
      },
    }
  }
