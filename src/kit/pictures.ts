import type { MediaResult } from '@capacitor/camera'
import { Capacitor } from '@capacitor/core'
import { localPath } from './files'
import type { show } from './preview'

export interface PictureFailure {
  readonly code: number
  readonly message: string
}

const cancelled: PictureFailure = { code: 8, message: 'chooseImage:fail cancel' }

/** Longest side of a chosen picture after scaling it down, in px. */
const maxSide = 1280

const load = async (address: string) => {
  const answer = await fetch(address)
  if (!answer.ok) throw new Error(`no picture (${answer.status})`)
  return answer.blob()
}

/** Returns an address that ends like a file name, because uploads take the name from there. */
const addressOf = (picture: Blob) => `${URL.createObjectURL(picture)}#/picture.jpg`

/** Returns the address of a JPEG copy, scaled by the factor from `fit`, but never enlarged. */
const redraw = async (picture: Blob, quality: number, fit: (image: ImageBitmap) => number) => {
  const image = await createImageBitmap(picture)
  const scale = Math.min(fit(image), 1)
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(image.width * scale)
  canvas.height = Math.round(image.height * scale)
  const context = canvas.getContext('2d')!
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(image, 0, 0, canvas.width, canvas.height)
  image.close()
  const drawn = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/jpeg', quality))
  if (!drawn) throw new Error('the picture is too large')
  return addressOf(drawn)
}

type Source = 'album' | 'camera'

const pickFile = (source: Source) =>
  new Promise<File>((resolve, reject) => {
    const input = document.createElement('input')
    const end = () => {
      input.remove()
      if (input.files?.[0]) resolve(input.files[0])
      else reject(cancelled)
    }
    input.type = 'file'
    input.accept = 'image/*'
    input.hidden = true
    if (source === 'camera') input.capture = 'environment'
    input.onchange = end
    input.oncancel = end
    document.body.append(input)
    input.click()
  })

const failures: Record<string, Record<string, PictureFailure>> = {
  android: {
    'OS-PLUG-CAMR-0003': { code: 11, message: 'chooseImage:fail No Permission' },
    'OS-PLUG-CAMR-0005': { code: 11, message: 'chooseImage:fail No Permission' },
    'OS-PLUG-CAMR-0018': { code: 1, message: 'chooseImage:fail' },
    'OS-PLUG-CAMR-0021': { code: 1, message: 'chooseImage:fail' },
  },
  ios: {
    'OS-PLUG-CAMR-0003': { code: 2, message: 'chooseImage:fail No filming permission' },
  },
}

const pickOnPhone = async (source: Source) => {
  // Android ignores this size for pictures from the album, so `chooseImage` scales them down.
  const options = { quality: 100, targetWidth: maxSide, targetHeight: maxSide }
  const { Camera } = await import('@capacitor/camera')
  let picked: MediaResult | undefined
  try {
    picked =
      source === 'camera'
        ? await Camera.takePhoto(options)
        : (await Camera.chooseFromGallery({ ...options, limit: 1 })).results[0]
  } catch (error) {
    throw failures[Capacitor.getPlatform()]?.[(error as { code: string }).code] ?? cancelled
  }
  if (!picked?.webPath) throw cancelled
  return picked.webPath
}

/**
 * Lets the player choose or take a picture, and returns its address. Rejects with a
 * `PictureFailure`. Its codes: 12 = the file can't be opened as a picture; 1 = the album can't be
 * read (Android); 11 = no permission (Android); 2 = no permission for the camera (iPhones); 8 = any
 * other reason, e.g. the player cancelled.
 */
export const chooseImage = async ({ source }: { readonly source: Source }): Promise<string> => {
  const picked = await (Capacitor.isNativePlatform() ? pickOnPhone : pickFile)(source)
  try {
    const picture = typeof picked === 'string' ? await load(picked) : picked
    return await redraw(picture, 0.8, ({ width, height }) => maxSide / Math.max(width, height))
  } catch {
    throw { code: 12, message: 'chooseImage:fail not a picture' } satisfies PictureFailure
  }
}

/** Returns the address of a smaller copy. `quality` is at most 100, `width` is in px. */
export const compressImage = async (
  path: string,
  { quality, width }: { readonly quality: number; readonly width: number },
) => redraw(await load(path), quality / 100, (image) => width / image.width)

/**
 * Shows pictures full screen until the player closes them, another page opens, or the returned
 * function is called.
 */
export const previewImage = (...args: Parameters<typeof show>) => {
  const shown = import('./preview').then(({ show }) => show(...args))
  return () => void shown.then(({ close }) => close())
}

const toDataUrl = (picture: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = reject
    reader.readAsDataURL(picture)
  })

/** Returns the id of an album, and creates it if necessary: Android saves only in albums. */
const albumOf = async (name: string) => {
  const { Media } = await import('@capacitor-community/media')
  const find = async () => (await Media.getAlbums()).albums.find((album) => album.name === name)
  if (!(await find())) await Media.createAlbum({ name })
  return (await find())?.identifier
}

/**
 * Saves a picture, given by its address or "_doc/" path, to the player's photos; browsers download
 * it. Rejects on failure, with a `TypeError` if the server doesn't reply.
 */
export const saveToAlbum = async (path: string) => {
  const picture = await load(localPath(path) || path)
  if (Capacitor.isNativePlatform()) {
    const { Media } = await import('@capacitor-community/media')
    const albumIdentifier =
      Capacitor.getPlatform() === 'android' ? await albumOf(document.title) : undefined
    await Media.savePhoto({ path: await toDataUrl(picture), albumIdentifier })
  } else {
    const link = document.createElement('a')
    link.href = URL.createObjectURL(picture)
    link.download = `${Date.now()}.${/image\/(\w+)/.exec(picture.type)?.[1] ?? 'jpg'}`
    link.click()
  }
}
