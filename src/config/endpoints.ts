import type { ImReplies, Replies } from '@/records'
import { $config } from './hosts'

export const addressOf = (path: keyof Replies | keyof ImReplies) =>
  `${path.startsWith('api/v1/') ? $config.imHost : $config.host}/${path}`
