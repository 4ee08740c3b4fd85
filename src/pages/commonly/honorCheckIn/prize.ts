import { isSet, type SignBonusItem } from '@/records'

/** A claimed reward in words; a doubled one says so. */
export const prizeOf = ({ relation_name: name, nums, double_status }: SignBonusItem): string => {
  if (!isSet(double_status)) return `${name}${nums}`
  return Number(nums) === 1 ? `${name}*2` : `${name}${nums}*2`
}
