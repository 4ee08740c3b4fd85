/*
 * Fills in a party room form and sends it as one request. The name starts as a random pick and the
 * tag as the first of the list, while an upload supplies the cover. Creating reads all three, and
 * a room goes to `onCreated` only after the reply has been judged.
 */
import { ref, shallowRef } from 'vue'
import { $API } from '@/api'
import { uploadFileToTencentClound } from '@/api/upload-pictures/Cos'
import { toast } from '@/kit'
import { ApiErrno, isAccepted, type Zroom } from '@/records'
import { useBusy } from '@/utils/useBusy'

export const roomTags = ['交友', '音乐', '互动', '婚礼'] as const

const roomNames =
  '心灵避风港 CP滴滴我秒回 孤独港湾 心碎碎片回收 心动crush 凌晨三点树洞 语音贴贴室 网恋特训班 抱抱充电站 耳语心动房 双向奔赴房 陌生人晚安 恋人体验 声控CP速配局 哄睡服务馆 搭子比对象靠谱 恋爱脑联盟 连麦哄睡觉 重生之我在语音房 声控/颜控速速来 搭子速配 未日陪聊局 暗恋未遂 母胎solo互助 心跳同频速配 呼吸声线'.split(
    ' ',
  )

const randomName = () => roomNames[Math.floor(Math.random() * roomNames.length)]

/** Fields of a new party room, and the request that creates it. */
export const useNewParty = (onCreated: (room: Zroom) => void) => {
  const roomName = ref(randomName())
  const roomTag = ref<string>(roomTags[0])
  /** Cover: address of the uploaded picture, and the file on this phone that the form shows. */
  const cover = shallowRef({ roomPic: '', copy: '' })

  const { busy: isUploading, run: upload } = useBusy(async (path: string) => {
    const filename = path.slice(path.lastIndexOf('/') + 1)
    const location = await uploadFileToTencentClound(filename, path)
    // Both values change together once the upload has ended, so a rejected upload leaves the
    // earlier cover.
    cover.value = { roomPic: `https://${location}`, copy: path }
  })

  const { busy, run: create } = useBusy(async () => {
    if (!roomName.value) return toast('请输入房名!')
    const { error, zroom } = await $API.leisure.Createamuse({
      roomName: roomName.value,
      roomTag: roomTag.value,
      roomPic: cover.value.roomPic,
    })
    // A message doesn't always mean failure: errno 201 shows its text and still hands over the
    // room, whereas 500 stops here even if the reply holds a `zroom`.
    const isCreated = isAccepted({ error }) || error.errno === ApiErrno.accepted
    if (!isAccepted({ error })) toast(error.errmsg)
    if (!isCreated || !zroom) return
    cover.value = { roomPic: '', copy: '' }
    onCreated(zroom)
  })

  return {
    roomName,
    roomTag,
    cover,
    isUploading,
    upload,
    busy,
    create,
    shuffle: () => void (roomName.value = randomName()),
  }
}
