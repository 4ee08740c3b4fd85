/*
 * Draws single frames of an animation onto a canvas. For a frame index, the painter clears the
 * screen and draws the sprites in list order, so later ones cover earlier ones. Sprites without a
 * mask go straight to the screen, while masked ones are first composed on two spare canvases that
 * they share.
 */
import type { Movie, Shape, Sprite } from './movie'

type Canvas = HTMLCanvasElement
type Context = CanvasRenderingContext2D

/**
 * The size is copied once, so the canvas must have its final size before the first masked sprite
 * is drawn.
 */
const layerFor = (canvas: Canvas) => {
  const layer = document.createElement('canvas')
  layer.width = canvas.width
  layer.height = canvas.height
  return layer.getContext('2d')!
}

const wipe = (context: Context) => {
  // `clearRect` obeys the current transform, so a leftover one could leave parts of the old frame.
  context.setTransform(1, 0, 0, 1, 0, 0)
  context.clearRect(0, 0, context.canvas.width, context.canvas.height)
}

/** Returns a function that draws one frame of the animation, scaled to the canvas. */
export const createPainter = (canvas: Canvas, { width, height, images, sprites }: Movie) => {
  const screen = canvas.getContext('2d')!
  const paths = new Map<string, Path2D>()
  let layers: readonly [masked: Context, mask: Context] | undefined

  const pathOf = (text: string) => {
    const path = paths.get(text) ?? new Path2D(text)
    paths.set(text, path)
    return path
  }

  const drawShape = (context: Context, shape: Shape) => {
    const { fill, stroke, lineWidth, lineCap, lineJoin, miterLimit } = shape
    context.save()
    context.transform(...shape.transform)
    if (fill) {
      context.fillStyle = fill
      context.fill(pathOf(shape.path))
    }
    if (stroke && lineWidth > 0) {
      Object.assign(context, { strokeStyle: stroke, lineWidth, lineCap, lineJoin, miterLimit })
      context.setLineDash([...shape.dash])
      context.lineDashOffset = shape.dashOffset
      context.stroke(pathOf(shape.path))
    }
    context.restore()
  }

  const drawSprite = (context: Context, { image, frames }: Sprite, index: number) => {
    const frame = frames[index]
    if (!frame) return
    const picture = images.get(image)
    context.save()
    // Maps animation units to canvas pixels: 750 units on 375 pixels give a scale of 0.5. This
    // replaces the transform, so the frame's own must follow it.
    context.setTransform(canvas.width / width, 0, 0, canvas.height / height, 0, 0)
    context.transform(...frame.transform)
    context.globalAlpha = frame.alpha
    if (frame.clip) context.clip(pathOf(frame.clip))
    if (picture) context.drawImage(picture, 0, 0, frame.width, frame.height)
    for (const shape of frame.shapes) drawShape(context, shape)
    context.restore()
  }

  const drawMasked = (sprite: Sprite, mask: Sprite, index: number) => {
    const [masked, hole] = (layers ??= [layerFor(canvas), layerFor(canvas)])
    wipe(masked)
    wipe(hole)
    drawSprite(masked, sprite, index)
    drawSprite(hole, mask, index)
    // Keeps the sprite only where the mask has alpha: 0.8 under 0.5 becomes 0.4. A mask without
    // this frame leaves its layer empty, which hides the sprite.
    masked.globalCompositeOperation = 'destination-in'
    masked.drawImage(hole.canvas, 0, 0)
    // Otherwise the next masked sprite would be drawn onto the wiped layer with 'destination-in'
    // and vanish.
    masked.globalCompositeOperation = 'source-over'
    screen.drawImage(masked.canvas, 0, 0)
  }

  return (index: number) => {
    wipe(screen)
    for (const sprite of sprites) {
      if (!sprite.mask) drawSprite(screen, sprite, index)
      else if (sprite.frames[index]) drawMasked(sprite, sprite.mask, index)
    }
  }
}
