import { ref } from 'vue'
import { $config } from '@/config'
import { toast } from '@/kit'
import { uploadAvatar } from '@/account/avatar'
import { useLatest } from '@/utils/useLatest'

const counts = { nan: 68, nv: 73 } as const

const randomPicture = (sex: number) => {
  const folder = sex === 1 ? 'nan' : 'nv'
  return `${$config.imgUrl}AIHead/${folder}/${1 + Math.floor(Math.random() * counts[folder])}.jpg`
}

/**
 * Avatar of a new player. Each picture that the player chooses is sent to the server at once. Only
 * the reply for the last choice counts.
 */
export const useAvatarChoice = () => {
  const portraitUrl = ref('')
  const uploading = ref(false)
  let chosen = { portraitKey: '', portraitUrl: '' }
  let isPicking = false
  let ownPicture: Promise<unknown> = Promise.resolve()
  const markLatest = useLatest()

  const register = async (
    path: string,
    isWanted: () => boolean,
    showRefusal: (message: string) => void,
  ) => {
    const reply = await uploadAvatar(path, showRefusal)
    if (!isWanted() || !reply) return
    chosen = { portraitKey: reply.picKey, portraitUrl: reply.picUrl }
    return reply.picUrl
  }

  /** Shows a picture that already has a public address, and makes it the account's avatar. */
  const show = async (picture: string) => {
    portraitUrl.value = picture
    uploading.value = false
    chosen = { portraitKey: '', portraitUrl: picture }
    ownPicture = Promise.resolve()
    // Don't show a refusal: the player hasn't chosen this picture.
    await register(picture, markLatest(), () => {}).catch((error) =>
      console.warn('the avatar was not stored', error),
    )
  }

  return {
    portraitUrl,
    uploading,
    /** Shows `picture`, by default a random one. Does nothing if a picture is already shown. */
    async start(picture = randomPicture(1)) {
      if (!portraitUrl.value) await show(picture)
    },
    /** Shows another random AI picture. Ignored while the last one is being sent to the server. */
    async pickRandom(sex: number) {
      if (isPicking) return
      isPicking = true
      await show(randomPicture(sex))
      isPicking = false
    },
    /** Uploads a picture from the phone. Until this has succeeded, the old picture is shown. */
    upload(path: string) {
      uploading.value = true
      const isWanted = markLatest()
      ownPicture = register(path, isWanted, (message) => isWanted() && toast(message))
        .then((url) => url && (portraitUrl.value = url))
        .catch(() => isWanted() && toast('当前无网络，请检查后重试'))
        .finally(() => isWanted() && (uploading.value = false))
      return ownPicture
    },
    /** Resolves with the picture's fields for the profile. Waits for an upload from the phone. */
    async result() {
      await ownPicture
      return chosen
    },
  }
}
