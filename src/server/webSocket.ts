import { ref } from 'vue'
import { $config, appSource } from '@/config'
import {
  type SocketTask,
  modal,
  onAppShow,
  onNetworkChange,
  openSocket,
  reLaunch,
  storage,
  withQuery,
} from '@/kit'
import type { Heartbeat, PushFrame } from '@/records'
import { serverDay } from './day'

type Timer = ReturnType<typeof setTimeout>

/** Who is back waits for so long until a connection that doesn't answer is replaced. ms */
const returnTimeout = 4000

/** A network that takes longer for a handshake has swallowed it. ms */
const handshakeTimeout = 15_000

/**
 * Counts the connections: what was pushed between two of them never came. Where none opens, each try
 * counts for which the servers were there.
 */
export const connections = ref(0)

const parse = (text: string): PushFrame | undefined => {
  try {
    const frame: unknown = JSON.parse(text)
    return typeof frame === 'object' && frame ? (frame as PushFrame) : undefined
  } catch {
    return undefined
  }
}

const askToSignIn = () => {
  if (!storage.get('uid')) void reLaunch('/pages/users/login/index')
}

/** The one long connection of the signed-in player: kept alive, reopened when it dies. */
export class WebSocketClient {
  /** The account of the present connection. */
  uId = ''
  /** The day for which servers take it. */
  private day = ''
  private hasOpened = false
  private socketTask?: SocketTask
  private timeoutObj?: Timer
  private serverTimeoutObj?: Timer
  private reconnectTimeOut?: Timer

  /**
   * `onOpen` fetches what was pushed while there was no connection, and `onMiss` after each try where
   * none has opened. `timeout` is the pause between heartbeats, and how long an answer may take;
   * `reconnectTime` the pause before a lost connection is replaced. Both in milliseconds.
   */
  constructor(
    private readonly receive: (frame: PushFrame, socket: WebSocketClient) => void,
    private readonly onOpen = () => {},
    private readonly onMiss = () => {},
    private readonly timeout = 6000,
    private readonly reconnectTime = 2000,
  ) {
    this.connectSocketInit()
  }

  /** Opens a connection for the signed-in player in place of the present one. */
  connectSocketInit() {
    this.close()
    this.uId = storage.get('uid')
    this.day = serverDay()
    this.hasOpened = false
    try {
      const task = openSocket(withQuery($config.ws, { uId: this.uId, appSource }))
      task.onOpen = () => {
        connections.value += 1
        this.hasOpened = true
        // Where none opens, the next try waits for longer.
        task.onClose = () => this.replace()
        this.start()
        this.onOpen()
      }
      task.onMessage = (text) => this.handle(text)
      task.onError = () => this.awaitReply()
      this.socketTask = task
      this.timeoutObj = setTimeout(() => this.replace(), handshakeTimeout)
    } catch {
      // The error itself would name the address, and with it the account key.
      console.error('the long connection could not be opened: is VITE_WS right?')
      void modal({
        title: '提示',
        content: '长连接初始化失败，部分功能可能出现异常，请检查网络后，重新启动程序。',
        showCancel: false,
        until: 'never',
      })
    }
  }

  /** Starts the heartbeat anew: the next one goes out after `timeout`. A closed connection has none. */
  start() {
    this.reset()
    if (!this.socketTask) return
    this.timeoutObj = setTimeout(() => {
      this.beat()
      this.awaitReply()
    }, this.timeout)
  }

  /**
   * Whether the connection still lives: it may have died without a word while the phone slept. Servers
   * send a day's notices with its first connection, so one of another day is replaced.
   */
  check() {
    if (!this.socketTask) return
    if (this.day !== serverDay()) return this.connectSocketInit()
    this.reset()
    this.beat()
    this.serverTimeoutObj = setTimeout(() => this.replace(0), returnTimeout)
  }

  /** Lost without a word when there is no connection. */
  send(text: string) {
    this.socketTask?.send(text)
  }

  /** Ends the connection for good, until `connectSocketInit`. */
  close() {
    this.reset()
    clearTimeout(this.reconnectTimeOut)
    this.socketTask?.close()
    this.socketTask = undefined
  }

  private beat() {
    this.send(
      JSON.stringify({
        type: 'heart',
        msg: '心跳检测',
        event: 'heartbeat',
        content: 'ping',
        deviceId: storage.get('deviceId'),
      } satisfies Heartbeat),
    )
  }

  private reset() {
    clearTimeout(this.timeoutObj)
    clearTimeout(this.serverTimeoutObj)
    this.serverTimeoutObj = undefined
  }

  private handle(text: string) {
    const frame = parse(text)
    if (!frame) return
    if (frame.event === 'heartbeat') this.start()
    this.receive(frame, this)
  }

  private awaitReply() {
    this.serverTimeoutObj ??= setTimeout(() => this.replace(), this.timeout)
  }

  private replace(pause = this.reconnectTime) {
    this.close()
    if (!storage.get('uid')) return void setTimeout(askToSignIn, 1500)
    if (!this.hasOpened) this.onMiss()
    this.reconnectTimeOut = setTimeout(() => this.connectSocketInit(), pause)
  }
}

/** The long connection; undefined until somebody signed in. */
export let $Socket: WebSocketClient | undefined

/**
 * A connection may outlive a short time without any network, in which all else has failed: a new one
 * tells everybody that the line is back.
 */
const replaceAfterOutages = () => {
  let wasAway = false
  onNetworkChange(({ isConnected }) => {
    if (isConnected && wasAway && storage.get('uid')) $Socket?.connectSocketInit()
    wasAway = !isConnected
  })
}

/** Connects the signed-in player. What comes is handed on as the first call says. */
export const connect = (...handlers: ConstructorParameters<typeof WebSocketClient>) => {
  if ($Socket) return $Socket.connectSocketInit()
  $Socket = new WebSocketClient(...handlers)
  replaceAfterOutages()
  onAppShow(() => $Socket?.check())
}
