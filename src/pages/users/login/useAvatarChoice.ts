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
 * The new player's avatar. Pictures are stored and registered as soon as they are chosen; only the
 * answer to the newest choice counts.
 */
export const useAvatarChoice = () => {
  const portraitUrl = ref('')
  const uploading = ref(false)
  let chosen = { portraitKey: '', portraitUrl: '' }
  let isPicking = false
  let ownPicture: Promise<unknown> = Promise.resolve()
  const dropEarlier = useLatest()

  const register = async (path: string, isWanted: () => boolean) => {
    const reply = await uploadAvatar(path)
    if (!isWanted() || !reply) return
    chosen = { portraitKey: reply.picKey, portraitUrl: reply.picUrl }
    return reply.picUrl
  }

  /** Shows a picture that everybody can see at its present address. */
  const show = async (picture: string) => {
    portraitUrl.value = picture
    uploading.value = false
    chosen = { portraitKey: '', portraitUrl: picture }
    ownPicture = Promise.resolve()
    await register(picture, dropEarlier()).catch((error) =>
      console.warn('the avatar was not stored', error),
    )
  }

  return {
    portraitUrl,
    uploading,
    /** The first picture; a choice that was made already stays. */
    async start(picture = randomPicture(1)) {
      if (!portraitUrl.value) await show(picture)
    },
    /** Another AI avatar, one at a time. */
    async pickRandom(sex: number) {
      if (isPicking) return
      isPicking = true
      await show(randomPicture(sex))
      isPicking = false
    },
    /** A picture of the player's own. The old one stays until the new one is registered. */
    upload(path: string) {
      uploading.value = true
      const isWanted = dropEarlier()
      ownPicture = register(path, isWanted)
        .then((url) => url && (portraitUrl.value = url))
        .catch(() => isWanted() && toast('当前无网络，请检查后重试'))
        .finally(() => isWanted() && (uploading.value = false))
      return ownPicture
    },
    /** What to send with the profile, once a picture of the player's own that shows has arrived. */
    async result() {
      await ownPicture
      return chosen
    },
  }
}
