/*
 * Checks `resolvePath` with pairs of a path and its expected result, where null means refused.
 * Paths are judged in fully decoded form but returned with their encoding intact.
 */
import { expect, it } from 'vitest'
import { resolvePath } from './resolvePath'

// Decoding has to repeat until nothing changes: `%25%32%65.` first becomes `%2e.` and only then
// `..`. A lone `%` is no valid code and stays as it is.
it.each([
  ['_doc/gift/rose.svga', '_doc/gift/rose.svga'],
  ['_doc/gift/rose..v2.svga', '_doc/gift/rose..v2.svga'],
  ['_doc/gift/%E7%8E%AB.png?v=1', '_doc/gift/%E7%8E%AB.png?v=1'],
  ['_doc/gift/100%.png', '_doc/gift/100%.png'],
  ['_doc//gift/./rose.png', '_doc/gift/rose.png'],
  ['_doc/update/', '_doc/update'],
  ['/static/logo.png', '/static/logo.png'],
  ['', null],
  ['_doc', null],
  ['_document/a', null],
  ['gift/rose.png', null],
  ['/etc/passwd', null],
  ['/_doc/a', null],
  ['_doc/../secret', null],
  ['_doc/gift/..', null],
  ['/static/../_doc/a', null],
  ['_doc/%2e%2e/secret', null],
  ['_doc/.%2E/secret', null],
  ['_doc/..%2fsecret', null],
  ['_doc/%252e%252e%252fsecret', null],
  ['_doc/%25%32%65./%/secret', null],
  ['_doc\\..\\secret', null],
  ['_doc/..\\secret', null],
  ['_doc/%5csecret', null],
  ['_doc/a.png\0.svga', null],
  ['_doc/a.png%00.svga', null],
  ['file:///_doc/a', null],
  ['https://host/static/a.png', null],
  ['_doc/https://host/a.png', null],
  ['_doc/javascript%3Aalert(1)', null],
])('%j resolves to %j', (path, resolved) => {
  expect(resolvePath(path)).toBe(resolved)
})
