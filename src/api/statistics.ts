import { appSource } from '@/config'
import { pushClientId, storage, systemInfo } from '@/kit'
import type { ApiReply } from '@/records'
import { requestChange } from '@/server/request'
import { signed } from './call'

type Details = Record<string, unknown> & { stay?: number | string }

/** Time in which events of the same name are sent only once, in ms. */
const minRepeatInterval = 3000
const lastSent = new Map<string, number>()

export const statistics = {
  /** Reports a usage event. Resolves with undefined if it was skipped, e.g. as a repetition. */
  submit: async (event: string, params: Details = {}): Promise<ApiReply | undefined> => {
    const stay = Number(params.stay ?? 0)
    if (stay > 10000) return
    if (stay) params.stay = stay.toFixed(2)

    const now = Date.now()
    const last = lastSent.get(event)
    if (last !== undefined && now - last < minRepeatInterval) {
      console.warn(`event ${event} skipped: already sent at ${new Date(last).toLocaleTimeString()}`)
      return
    }
    lastSent.set(event, now)

    const { model, platform, version } = systemInfo()
    const json = JSON.stringify({
      deviceId: pushClientId(),
      phoneName: model,
      osName: platform,
      appWgtVersion: version,
      event,
      ...params,
    })
    return requestChange(
      'sys/report',
      signed({ uId: storage.get('uid') || '', appSource, json }) as Record<string, string>,
      'POST',
    )
  },
}

/** Reports a usage event without waiting for the reply. Failures are ignored. */
export const report = (...event: Parameters<typeof statistics.submit>) =>
  void statistics.submit(...event).catch(() => {})
