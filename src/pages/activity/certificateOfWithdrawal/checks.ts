/**
 * Finds the first problem in the identity form for a withdrawal: `firstError` goes through
 * `checks` in order and returns the message of the first test that fails.
 */
export interface Identity {
  readonly isRead: boolean
  readonly name: string
  readonly idCard: string
  readonly start: string
  readonly end: string
  readonly phone: string
  readonly account: string
}

const namePattern = /^[A-Za-z0-9\u4e00-\u9fa5]{2,6}$/
/**
 * 18 characters: six digits, a date as yyyymmdd with a year from 1800 to 2099, three digits, then
 * a digit or X.
 */
const idPattern = /^[1-9]\d{5}(18|19|20)\d{2}(0[1-9]|1[0-2])(0[1-9]|[12]\d|3[01])\d{3}[\dXx]$/
const phonePattern = /^1[3-9]\d{9}$/

/**
 * Order matters: an empty name must fail its own test before the pattern is tried.
 */
const checks: readonly (readonly [(identity: Identity) => boolean, string])[] = [
  [({ isRead }) => isRead, '请先阅读并同意《提现协议》'],
  [({ name }) => !!name, '请输入姓名'],
  [({ name }) => namePattern.test(name), '请输入有效的姓名'],
  [({ idCard }) => !!idCard, '请输入身份证号'],
  [({ idCard }) => idPattern.test(idCard), '请输入有效的身份证号'],
  [({ start }) => !!start, '请输入开始时间'],
  [({ end }) => !!end, '请输入结束时间'],
  [({ phone }) => !!phone, '请输入手机号'],
  [({ phone }) => phonePattern.test(phone), '请输入有效的手机号'],
  [({ account }) => !!account, '请输入支付宝账号'],
]

/** Returns the error message for the first field that isn't valid; undefined if all are valid. */
export const firstError = (identity: Identity): string | undefined =>
  checks.find(([isFine]) => !isFine(identity))?.[1]
