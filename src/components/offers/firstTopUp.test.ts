/*
 * Checks how a first top-up offer is read: which rewards a day lists, and which day is the current
 * one.
 */
import { expect, it } from 'vitest'
import type { FirstTopUpNotice } from '@/records'
import { currentDay, rewardLines } from './firstTopUp'

it('lists the rewards of a day, whether their counts are numbers or texts', () => {
  // Counts of 0 and '' are left out, like rewards that the day doesn't mention at all.
  const day = { id: 1, name: '第一天', coin_nums: '60', xh_nums: 0, fw_nums: '', hh_nums: 2 }
  expect(rewardLines(day)).toEqual(['钻石*60', '城堡*2'])
  expect(rewardLines(undefined)).toEqual([])
})

it('finds the current day by its id, or returns the first day if there is no such id', () => {
  const days = [
    { id: 3, name: 'a' },
    { id: 4, name: 'b' },
  ]
  const offer = { item: { itemId: 1, priceStr: '6元' }, charge_bonus_list: days, buy_status: 0 }
  const nameOf = (tag: unknown) =>
    currentDay({ ...offer, show_data_tag: tag } as FirstTopUpNotice).name
  // Ids are compared as texts, so '4' finds 4. No day has the id 9.
  expect([4, '4', 9].map(nameOf)).toEqual(['b', 'b', 'a'])
})
