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
 * Returns the audio node that turns the connected microphone into frames, and the frames of other
 * players into sound. All frames use this one node: playing each as a separate sound would click.
 */
export const openWorkletNode = () =>
  (node ??= open().catch((error) => {
    node = undefined
    throw error
  }))
