/*
 * Checks which settings `leftoverSettings` reports for builds with local servers and for
 * operators' builds, whose settings are changed fully, partly or wrongly.
 */
import { expect, it } from 'vitest'
import { leftoverSettings } from './checkSettings'

const local = {
  VITE_HOST: '/api',
  VITE_WS: '/wss',
  VITE_UPDATE_KEY: 'everybody has it',
  VITE_TEST_TOOLS: '1',
  VITE_SHARE_IMAGE: '/static/logo.png',
  VITE_LOTTERY_ODDS: '/static/odds.png',
}
/**
 * Leaves out the test tools and the shared picture, which thus keep their local values; only the
 * former may be reported.
 */
const own = {
  VITE_HOST: 'https://a.example',
  VITE_WS: 'wss://a.example',
  VITE_UPDATE_KEY: 'own',
  VITE_LOTTERY_ODDS: 'https://a.example/odds.png',
}

it.each([
  ['the local servers', {}, []],
  [
    'the local servers, with addresses for phones in the same network',
    { VITE_HOST: 'http://192.168.1.5:8080/api', VITE_WS: 'ws://10.0.2.2:8080/wss' },
    [],
  ],
  ['an operator who has changed all settings', { ...own, VITE_TEST_TOOLS: '' }, []],
  [
    'an operator who has changed one address',
    { VITE_WS: own.VITE_WS },
    ['HOST', 'UPDATE_KEY', 'TEST_TOOLS', 'LOTTERY_ODDS'],
  ],
  [
    'an operator with unencrypted servers',
    { VITE_HOST: 'http://10.example', VITE_WS: 'ws://10.example' },
    ['UPDATE_KEY', 'TEST_TOOLS', 'LOTTERY_ODDS'],
  ],
  [
    'an operator who has forgotten a test address',
    { ...own, VITE_HOST: 'http://localhost:8080/api' },
    ['HOST', 'TEST_TOOLS'],
  ],
])('finds the settings to change in a build for %s', (_, settings, names) => {
  // The case's settings come last, so they replace local ones; an empty string counts as changed.
  const found = leftoverSettings({ ...local, ...settings }, local)
  // The order counts too: names follow the keys of `local`.
  expect(found).toEqual(names.map((name) => `VITE_${name}`))
})
