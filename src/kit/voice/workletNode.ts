import { soundOutput } from '../sound'
import worklet from './worklet?worker&url'

const open = async () => {
  const { context, speaker } = soundOutput()
  await context.audioWorklet.addModule(worklet)
  const node = new AudioWorkletNode(context, 'voices', {
    channelCount: 1,
    channelCountMode: 'explicit',
    outputChannelCount: [1],
  })
  node.connect(speaker)
  return node
}

let node: Promise<AudioWorkletNode> | undefined

/**
 * Turns a microphone that is connected to it into frames of sound, and frames of others into
 * voices. There is one for the app's life: a sound of its own for each frame would click.
 */
export const openWorkletNode = () =>
  (node ??= open().catch((error) => {
    node = undefined
    throw error
  }))
