import type { FirstTopUpDay, FirstTopUpNotice } from '@/records'

const rewards = [
  ['coin_nums', '钻石'],
  ['xh_nums', '鲜花'],
  ['fw_nums', '飞吻'],
  ['zj_nums', '钻戒'],
  ['xy_nums', '心愿'],
  ['pc_nums', '跑车'],
  ['hh_nums', '城堡'],
] as const

/** Returns the rewards of a day as texts such as "钻石*60". */
export const rewardLines = (day: FirstTopUpDay | undefined): string[] =>
  rewards.flatMap(([key, name]) => {
    const count = parseInt(`${day?.[key]}`, 10)
    return count > 0 ? [`${name}*${count}`] : []
  })

export const daysOf = ({ charge_bonus_list }: FirstTopUpNotice) => Object.values(charge_bonus_list)

/** Returns the day whose reward can be claimed next; the first day if the list has no such day. */
export const currentDay = (offer: FirstTopUpNotice) => {
  const days = daysOf(offer)
  return days.find(({ id }) => `${id}` === `${offer.show_data_tag}`) ?? days[0]
}
