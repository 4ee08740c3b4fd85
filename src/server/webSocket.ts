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

/** Time to wait for a heartbeat's reply after the player's return, in ms, before reconnecting. */
const replyTimeoutAfterReturn = 4000

/** Time to wait for a connection to open, in ms. Some networks drop the request silently. */
const handshakeTimeout = 15_000

/**
 * Number of connections so far. Watch it to load what was pushed while there was no connection. If
 * no WebSocket can be opened, failed attempts count too, as long as the servers reply to requests.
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

/** The player's WebSocket. Keeps the connection alive, and replaces it when it is lost. */
export class WebSocketClient {
  /** Account key of the present connection. */
  uId = ''
  /** Day on which the connection was opened, in the servers' time zone. */
  private day = ''
  private hasOpened = false
  private socketTask?: SocketTask
  private timeoutObj?: Timer
  private serverTimeoutObj?: Timer
  private reconnectTimeOut?: Timer

  /**
   * `onOpen` is called whenever a connection opens, to load pushes that the app has missed;
   * `onMiss` after each failed attempt to connect. `timeout` is the time between two heartbeats,
   * and the time to wait for their replies; `reconnectTime` is the delay before a lost connection
   * is replaced. All times are in ms.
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

  /** Closes the present connection, and opens a new one for the signed-in player. */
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
        // `onClose` reconnects soon: set it only now, because failed attempts must wait longer.
        task.onClose = () => this.replace()
        this.start()
        this.onOpen()
      }
      task.onMessage = (text) => this.handle(text)
      task.onError = () => this.awaitReply()
      this.socketTask = task
      this.timeoutObj = setTimeout(() => this.replace(), handshakeTimeout)
    } catch {
      // Don't log the error: it contains the address, and with it the account key.
      console.error('the WebSocket could not be opened: is VITE_WS right?')
      void modal({
        title: '提示',
        content: '长连接初始化失败，部分功能可能出现异常，请检查网络后，重新启动程序。',
        showCancel: false,
        until: 'never',
      })
    }
  }

  /** Restarts the heartbeat: the next one is sent after `timeout`. Needs an open connection. */
  start() {
    this.reset()
    if (!this.socketTask) return
    this.timeoutObj = setTimeout(() => {
      this.beat()
      this.awaitReply()
    }, this.timeout)
  }

  /**
   * Call when the player returns to the app: the connection may have been lost unnoticed while the
   * phone slept. Also replaces a connection from an earlier day, because servers send the day's
   * notices only with the first one.
   */
  check() {
    if (!this.socketTask) return
    if (this.day !== serverDay()) return this.connectSocketInit()
    this.reset()
    this.beat()
    this.serverTimeoutObj = setTimeout(() => this.replace(0), replyTimeoutAfterReturn)
  }

  /** Sends a text. Without a connection, the text is lost. */
  send(text: string) {
    this.socketTask?.send(text)
  }

  /** Closes the connection. Only `connectSocketInit` opens it again. */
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

/** WebSocket of the app; undefined until a player has signed in. */
export let $Socket: WebSocketClient | undefined

/**
 * Opens a new WebSocket when the network is back. The old one may still work, but other requests
 * have failed during the outage: the new connection makes the pages reload.
 */
const replaceAfterOutages = () => {
  let wasAway = false
  onNetworkChange(({ isConnected }) => {
    if (isConnected && wasAway && storage.get('uid')) $Socket?.connectSocketInit()
    wasAway = !isConnected
  })
}

/** Connects the signed-in player. Only the first call sets the handlers. */
export const connect = (...handlers: ConstructorParameters<typeof WebSocketClient>) => {
  if ($Socket) return $Socket.connectSocketInit()
  $Socket = new WebSocketClient(...handlers)
  replaceAfterOutages()
  onAppShow(() => $Socket?.check())
}
