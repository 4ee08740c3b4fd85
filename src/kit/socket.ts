export interface SocketTask {
  onOpen?: () => void
  onMessage?: (text: string) => void
  onError?: () => void
  /** Called when the connection is lost or the server closes it. */
  onClose?: () => void
  /** Does nothing if the connection isn't open. */
  send(text: string): void
  /** Closes the connection. Its callbacks aren't called any more. */
  close(): void
}

/** Opens a WebSocket. Throws if `url` isn't the address of one. */
export const openSocket = (url: string): SocketTask => {
  const socket = new WebSocket(url)
  let closed = false
  const task: SocketTask = {
    send(text) {
      if (socket.readyState === WebSocket.OPEN) socket.send(text)
    },
    close() {
      closed = true
      socket.close()
    },
  }
  socket.onopen = () => closed || task.onOpen?.()
  socket.onerror = () => closed || task.onError?.()
  socket.onclose = () => closed || task.onClose?.()
  socket.onmessage = ({ data }) => closed || task.onMessage?.(data)
  return task
}
