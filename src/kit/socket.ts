export interface SocketTask {
  onOpen?: () => void
  onMessage?: (text: string) => void
  onError?: () => void
  /** The line broke or the server closed it. */
  onClose?: () => void
  /** Ignored while the socket is not open. */
  send(text: string): void
  /** Ends the task: none of its events follow. */
  close(): void
}

/** Opens a socket; throws when `url` is not a socket's address. */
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
