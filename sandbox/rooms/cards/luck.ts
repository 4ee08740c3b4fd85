/** Gifts that change the receiver's chance of being shot, with the change for each gift. */
const chanceChanges: Readonly<Record<string, number>> = { 迟早要完: 0.01, 飞吻: -0.01 }
const restores = '干杯'

const mostPulls = 4

export const luckAfter = (luck: number, gift: string, count: number) =>
  gift === restores ? 0 : luck + (chanceChanges[gift] ?? 0) * count

/**
 * Returns the chance that the next pull of the trigger hits. A player's fourth pull always does.
 */
export const hitChance = (pulls: number, luck: number) => {
  const left = mostPulls - pulls
  return left <= 1 ? 1 : 1 / left + luck
}
