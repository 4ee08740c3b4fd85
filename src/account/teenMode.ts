import { $API } from '@/api'
import { storage, toast } from '@/kit'
import { useDialogue } from '@/store'
import { isAccepted } from '@/records'

export const isTeenMode = () => Number(storage.get('youngStatus')) === 1

/** Whether the player may pay: only if teen mode is known to be off. Otherwise shows a toast. */
export const mayPay = (): boolean => {
  const may = Number(storage.get('youngStatus')) === 2
  if (!may) toast('青少年模式下无法使用充值送礼功能')
  return may
}

/** Whether the phone's clock shows a time from 20:00 to 21:00 on a Friday, Saturday or Sunday. */
const isPlayTime = (now: Date) => [5, 6, 0].includes(now.getDay()) && now.getHours() === 20

/** Whether teen mode lets the player into a room now. If not, opens the anti-addiction pop-up. */
export const teenMayPlay = (): boolean => {
  const may = !isTeenMode() || isPlayTime(new Date())
  if (!may) useDialogue().setChenmiShow(true)
  return may
}

/** Switches teen mode. The server checks the password; if it refuses, shows a toast. */
export const switchTeenMode = async (on: boolean, pass: string): Promise<boolean> => {
  const young_status = on ? 1 : 2
  const { error } = await $API.user.setJuvenile({ pass, rePass: pass, young_status })
  if (!isAccepted({ error })) {
    toast(error.errmsg)
    return false
  }
  storage.set('youngStatus', young_status)
  if (!on) {
    useDialogue().setYoung(true)
    useDialogue().setChenmiShow(false)
  }
  return true
}

let firstEntry = ''

/** Keeps a new password in memory until the next page, which asks for it again, reads it. */
export const newPassword = {
  hold: (entry: string) => void (firstEntry = entry),
  take: () => {
    const entry = firstEntry
    firstEntry = ''
    return entry
  },
}
