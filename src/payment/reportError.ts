import { addressOf, sig } from '@/config'
import { http, storage } from '@/kit'
import { StorytellerRoleType, gameBRoleList } from '@/store'

export interface Camp {
  /** 1 good, 2 evil */
  readonly camp: 1 | 2
  readonly roleName: string
}

/** Ids that stand for a whole kind of roles. */
const groups: Readonly<Record<number, Camp>> = {
  100: { camp: 1, roleName: '外来者' },
  101: { camp: 1, roleName: '村民' },
  102: { camp: 2, roleName: '爪牙' },
}

/** Side and name of a storyteller role; an empty record for an unknown id. */
export const campJudgment = (id: number): Partial<Camp> => {
  const role = gameBRoleList.find(({ roleId }) => roleId === id)
  if (!role) return groups[id] ?? {}
  return { camp: role.roleType >= StorytellerRoleType.minion ? 2 : 1, roleName: role.roleName }
}

const textOf = (error: unknown) =>
  error instanceof Error || typeof error !== 'object' ? `${error}` : JSON.stringify(error)

/** Tells the server of a failed payment step. */
export const reportError = (kind: string, error: unknown) => {
  const text = `时间:${new Date()}--报错情况:${kind}--报错原文:${textOf(error)}`
  http({
    url: addressOf('pay/apple/abnormal'),
    method: 'POST',
    form: { uid: storage.get('uid'), sig, error: text },
  }).catch(() => {})
}

/** The time left until a moment as "hh:mm:ss"; hours may pass 24. */
export const updateCountdown = (target: number): string => {
  const seconds = Math.max(0, Math.floor((target - Date.now()) / 1000))
  return [seconds / 3600, (seconds / 60) % 60, seconds % 60]
    .map((part) => `${Math.floor(part)}`.padStart(2, '0'))
    .join(':')
}
