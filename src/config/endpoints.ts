import type { ImReplies, Replies } from '@/records'
import { $config } from './hosts'

type Path = keyof Replies | keyof ImReplies

/** The game server ("api") or the messaging server ("im"). */
export type Host = 'api' | 'im'

export const hostOf = (path: Path): Host => (path.startsWith('api/v1/') ? 'im' : 'api')

const addresses: Readonly<Record<Host, string>> = { api: $config.host, im: $config.imHost }

export const addressOf = (path: Path) => `${addresses[hostOf(path)]}/${path}`
