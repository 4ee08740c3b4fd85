// The local servers without their doors: what the simulation calls in memory.
export { accountOf, createPlayer, signIn } from '../../sandbox/accounts'
export { gifts } from '../../sandbox/gifts'
export { lobby } from '../../sandbox/rooms'
export { statusFor } from '../../sandbox/rooms/status'
export { serveCall } from '../../sandbox/router'
export { acceptSocket } from '../../sandbox/sockets'
export { rooms } from '../../sandbox/world'
export { site } from '../../sandbox/site'
