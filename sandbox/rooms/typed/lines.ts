/*
 * Holds the sentences robots write and fills in their seat numbers.
 */
import { type Random, oneOf } from '../chance'

const greetings = ['大家好', '来了来了', '人齐就开吧', '这局好好玩']

/** Returns a greeting. Consecutive numbers get different ones. */
export const greeting = (number: number) => greetings[number % greetings.length]

/** Sentences that robots write. x and y stand for seat numbers. */
const lines = {
  support: ['我同意', '这队可以', '先跟一票', '我投同意', '走这队看看'],
  refusal: ['我反对', '换个队吧', '这队我不跟', '我投反对'],
  suspected: ['x号进过失败的队', 'x号上次就有问题', '怎么还带x号'],
  disliked: ['我不想带x号', '我不放心x号', '为什么带x号'],
  trusted: ['x号我觉得没问题', '我想看看x号的表现', 'x号一直很干净'],
  opposed: ['x号反对过y号的队', 'x号和y号不像一伙的'],
  cleared: ['我验过x号，是好人'],
  exposed: ['我验过x号，是坏人'],
  failed: ['果然有坏人', '车上的人都说说吧', '这队里肯定有问题', '坏票谁投的？'],
  merlin: ['我觉得x号是梅林', 'x号一直躲着我们，就他了', '刺x号吧', 'x号投票太准了'],
  answer: ['我是好人，看我投票就知道', '叫我？我更怀疑x号', '我先听听别人怎么说', '我没投过坏票'],
} as const

/**
 * Seats count from 0 and are shown from 1, so an `x` of 4 reads "5号". `replace` with a string
 * changes only the first match, so a sentence may contain each placeholder once. Leaving out a
 * needed seat would print 0.
 */
export const line = (
  kind: keyof typeof lines,
  random: Random,
  { x = -1, y = -1 }: { readonly x?: number; readonly y?: number } = {},
) =>
  oneOf<string>(lines[kind], random)
    .replace('x', `${x + 1}`)
    .replace('y', `${y + 1}`)
