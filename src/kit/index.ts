export * from './device'
export * from './events'
export * from './http'
export * from './storage'
