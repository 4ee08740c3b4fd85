export * from './message'
export * from './reply'
export * from './room'
export * from './user'
