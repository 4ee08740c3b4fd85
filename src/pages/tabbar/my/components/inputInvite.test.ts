/*
 * Mounts the invite code dialogue in a real DOM element and uses it as a player would: type,
 * confirm, close, open again. Emitted events go into one array, so their order can be checked as
 * well as their values. The store is read at the end to see what the accepted reply left there.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import { $API } from '@/api'
import { useUser } from '@/store'
import InputInvite from './InputInvite.vue'

vi.mock('@/kit', async (original) => ({ ...(await original<object>()), toast: vi.fn() }))

const prize = (id: number) => ({ id, bonus_title: '新人', bonus_list: [] })
const gift = { relation_source: 'a.png', relation_name: '鲜花' }

test('an accepted invite code shows its rewards, and a refused one stays in the field', async () => {
  setActivePinia(createPinia())
  const events: unknown[][] = []
  const note =
    (name: string) =>
    (...values: unknown[]) =>
      events.push([name, ...values])
  // The render function reads this ref, so changing it updates the prop of the same mounted
  // component.
  const show = ref(true)
  const host = document.createElement('div')
  createApp(() =>
    h(InputInvite, {
      show: show.value,
      onInviteMvp_change: note('mvp'),
      onInvite_change: note('signIn'),
      onOver: note('over'),
    }),
  ).mount(host)
  const input = () => host.querySelector('input')!
  const confirm = () => host.querySelector<HTMLElement>('.buttons > :last-child')!.click()
  const bind = vi.spyOn($API.user, 'bindInviteCode')
  const answer = (errno: number, rest = {}) =>
    bind.mockResolvedValueOnce({ error: { errno, errmsg: '', usermsg: '' }, ...rest })

  await nextTick()
  input().value = 'ABC'
  // Setting `value` from a script fires no event, so the component has to be told of the new text.
  input().dispatchEvent(new Event('input'))
  answer(500)
  confirm()
  // The second click comes while the first request is pending and must not send another.
  confirm()
  await new Promise((resolve) => setTimeout(resolve))
  expect(bind).toHaveBeenCalledOnce()
  expect([events, input().value]).toEqual([[], 'ABC'])

  answer(200, { bonusList: [gift], signinList: {}, bonusData: [prize(1), prize(2)] })
  confirm()
  // `over` is the last event, so once it has arrived the whole sequence can be compared.
  await vi.waitFor(() => expect(events.at(-1)).toEqual(['over']))
  expect(events).toEqual([['mvp', [gift]], ['signIn', true], ['over']])
  expect(useUser().invitecodeRes.signinList).toEqual({})
  // The reply's prizes have no `rType`; it is added on their way to the store.
  expect(useUser().winningPrizesList.map(({ id, rType }) => [id, rType])).toEqual([
    [1, 'reg'],
    [2, 'reg'],
  ])

  // Each change needs its own tick: without the first, Vue would merge both and the component
  // would never see itself closed.
  show.value = false
  await nextTick()
  show.value = true
  await nextTick()
  expect(input().value).toBe('')
})
