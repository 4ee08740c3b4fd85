import { uploadFileToTencentClound } from '@/api/upload-pictures/Cos'
import { chooseImage, modal, systemInfo, toast } from '@/kit'
import { isAccepted, type PictureReply } from '@/records'
import { changeOrToast } from '@/server/requestOrToast'
import { ensurePermission, explainPermission } from '@/utils/permission'

export type PictureSource = 'camera' | 'album'

const askForRestart = () =>
  modal({
    title: '提示',
    content: '授权相册读写权限后，需要关闭程序后重新进入，以开启相册选择图片功能。',
    confirmText: '知道了',
    showCancel: false,
  })

const askForAnother = () => toast('这张图片打不开，请换一张')

/** Reactions to errors of the picture picker, by platform and code. Other errors are ignored. */
const pickerFailures: Record<string, Record<number, (source: PictureSource) => unknown>> = {
  android: { 1: askForRestart, 11: explainPermission, 12: askForAnother },
  ios: { 2: () => explainPermission('camera'), 12: askForAnother },
  web: { 12: askForAnother },
}

/** Lets the player take or pick a picture. Resolves with its path; undefined if there is none. */
export const pickPicture = async (source: PictureSource): Promise<string | undefined> => {
  if (!(await ensurePermission(source))) return void explainPermission(source)
  try {
    return await chooseImage({ source })
  } catch (failure) {
    const { code } = failure as { code: number }
    pickerFailures[systemInfo().platform]?.[code]?.(source)
  }
}

/**
 * Makes an uploaded picture the player's avatar. `picKey` is the picture's address or path. If the
 * server refuses the picture, `showRefusal` gets the server's message; by default, a toast shows it.
 */
export const registerPicture = async (
  picKey: string,
  showRefusal: (message: string) => void = toast,
): Promise<PictureReply | undefined> => {
  const reply = await changeOrToast('s/renewpic', { type: 1, picKey })
  if (isAccepted(reply)) return reply
  if (reply) showRefusal(reply.error.usermsg || '修改失败')
}

/** Uploads a local picture and makes it the player's avatar: see `registerPicture`. */
export const uploadAvatar = async (path: string, showRefusal?: (message: string) => void) => {
  const name = path.slice(path.lastIndexOf('/') + 1)
  const location = await uploadFileToTencentClound(name, path)
  return registerPicture(location.slice(location.indexOf('/')), showRefusal)
}
