export interface SocketTask {
  onOpen?: () => void
  onMessage?: (text: string) => void
  onError?: () => void
  /** Called when the connection can't be opened, is lost, or is closed by the server. */
  onClose?: () => void
  /** Does nothing if the connection isn't open. */
  send(text: string): void
  /** Closes the connection. Its callbacks aren't called any more. */
  close(): void
}

/** Opens a WebSocket. Throws if the browser refuses `url`, e.g. because it is invalid. */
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
