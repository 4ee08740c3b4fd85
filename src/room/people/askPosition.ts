import { $API } from '@/api'
import { getLocation, storage } from '@/kit'
import { withReason } from '@/utils/permission'

const reason =
  '用于在个人资料，房间个人展示和附近交友展示位置或计算距离，不授权该权限不影响APP正常使用'

/** Asks for the player's position when a user card is opened, normally only once on each phone. */
export const askPositionOnce = async () => {
  if (storage.get('positionAvailableStatusLocation')) return
  storage.set('positionAvailableStatusLocation', true)
  try {
    const position = await withReason('location', getLocation, reason)
    await $API.user.upPosition({ ...position, positionAvailable: 1 })
  } catch {
    // Without a position, user cards show "未定位".
  }
}
