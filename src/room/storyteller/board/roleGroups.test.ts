/*
 * Mounts the role list without a browser page and settles its pictures one by one, checking how
 * many are requested at each moment.
 */
import { expect, it } from 'vitest'
import { createApp, nextTick } from 'vue'
import { builtInRoles, newBoard, quotas } from './board'
import RoleGroups from './RoleGroups.vue'

it('loads only four pictures at a time, so that the game has connections left', async () => {
  const host = document.createElement('div')
  const neededCounts = quotas(7, newBoard)
  const app = createApp(RoleGroups, {
    roles: builtInRoles,
    board: newBoard,
    neededCounts,
    isHidden: false,
  })
  app.mount(host)
  const isThere = new Set<Element>()
  const onTheirWay = () =>
    [...host.querySelectorAll('button > img:first-child[src]')].filter((one) => !isThere.has(one))

  for (let left = builtInRoles.length; left; left--) {
    // A failed picture must free its place too, otherwise a few errors would stop the rest from
    // loading.
    const pictures = onTheirWay()
    expect(pictures).toHaveLength(Math.min(4, left))
    pictures[0].dispatchEvent(new Event(left % 2 ? 'load' : 'error'))
    isThere.add(pictures[0])
    await nextTick()
  }
  app.unmount()
})
