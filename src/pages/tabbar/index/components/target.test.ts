/*
 * Checks which page a banner opens: a web link is encoded into the address of the web page, an app
 * path gets the activity's id unless that is 0, and 'HTTPS' or an empty link opens none.
 */
import { expect, test } from 'vitest'
import { bannerTarget } from './target'

const web = '/pages/activity/activityWeb/activityWeb?url='

test.each([
  ['https://a.example/x?y=1', 0, `${web}https%3A%2F%2Fa.example%2Fx%3Fy%3D1&appSource=1`],
  ['/pages/affair/task/task', 0, '/pages/affair/task/task'],
  ['/pages/affair/task/task', 5, '/pages/affair/task/task?acitivity_id=5'],
  ['HTTPS://a.example', 0, undefined],
  ['', 0, undefined],
])('the banner target %j with activity %i opens %j', (target, acitivity_id, page) => {
  const banner = { cover: '', tolvane_link_url: target, ostravel_link_url: '/x', acitivity_id }
  expect(bannerTarget(banner, 1)).toBe(page)
})
