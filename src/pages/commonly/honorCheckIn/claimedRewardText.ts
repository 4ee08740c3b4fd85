import { isSet, type SignBonusItem } from '@/records'

/** Returns the text for a claimed reward. If the reward was doubled, the text ends with "*2". */
export const claimedRewardText = ({
  relation_name: name,
  nums,
  double_status,
}: SignBonusItem): string => {
  if (!isSet(double_status)) return `${name}${nums}`
  return Number(nums) === 1 ? `${name}*2` : `${name}${nums}*2`
}
