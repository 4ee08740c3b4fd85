import { ref } from 'vue'
import { $API } from '@/api'
import { storage, toast } from '@/kit'
import { useBusy } from '@/utils/useBusy'
import { isAccepted } from '@/records'

/** Pattern of identity numbers. The server checks more, e.g. whether the date exists. */
const idNumber = /^[1-9]\d{5}[1-9]\d{3}(?:0\d|1[0-2])(?:[0-2]\d|3[01])\d{3}[\dX]$/

export const isIdNumber = (text: string) => idNumber.test(text)

interface Options {
  readonly needsAll?: boolean
  readonly onPassed: () => void
}

/**
 * State and submission of the real-name form. `needsAll`: whether an empty name or identity number
 * has a message of its own. By default, only the format of the identity number is checked.
 */
export const useRealName = ({ needsAll = false, onPassed }: Options) => {
  const realName = ref('')
  const idCard = ref('')

  const problem = () => {
    if (needsAll && !realName.value) return '请填写姓名'
    if (needsAll && !idCard.value) return '请填写身份证号'
    return isIdNumber(idCard.value) ? '' : '身份证格式不正确！请重新输入'
  }

  const { busy, run: submit } = useBusy(async () => {
    const text = problem()
    if (text) return toast(text)
    const { error } = await $API.user.realIdCard({
      realName: realName.value,
      idCard: idCard.value,
    })
    if (!isAccepted({ error })) return toast(error.errmsg)
    toast('认证成功')
    storage.set('realNameStatus', 1)
    onPassed()
  })

  return { realName, idCard, busy, submit }
}
