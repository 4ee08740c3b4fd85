/*
 * Renders the member list from rows loaded in advance and checks which rows offer to follow the
 * member into a room.
 */
import { createPinia } from 'pinia'
import { expect, it } from 'vitest'
import { createApp, effectScope } from 'vue'
import { usePages } from '@/components/layout/usePages'
import type { Family, FamilyMember } from '@/records'
import FamilyMembers from './FamilyMembers.vue'

it('marks the members who are in a room', async () => {
  // One number serves as id, name and `can_track`, so row 0 must be unmarked and row 1 marked.
  const rows = [0, 1].map(
    (can_track) => ({ user_id: can_track, nick_name: `${can_track}`, can_track }) as FamilyMember,
  )
  // Gives reactive effects an owner, since this runs outside a component's setup.
  const members = effectScope().run(() =>
    usePages({
      idOf: ({ user_id }: FamilyMember) => user_id,
      load: async () => ({ rows, isLast: true }),
    }),
  )!
  await members.reload()
  const page = document.createElement('div')
  createApp(FamilyMembers, { info: {} as Family, members, onChanged() {} })
    .use(createPinia())
    .mount(page)
  const marked = [...page.querySelectorAll('.list-row')].map((row) =>
    row.textContent.includes('跟房'),
  )
  expect(marked).toEqual([false, true])
})
