const leftName =
  '高兴、爱心、健康、快乐、自信、诚实、智慧、热情、自由、感恩、冒险、奋斗、学习、果断、自律、勇敢、善良、真实、勤奋、梦想、坚持、忍耐、幽默、平静、淡泊、清晰、准确、想象力、上进、理想、真诚、诚信、开朗、踏实、忠实、创新、开发、发展、务实、果敢、坚毅、自省、简洁、纯洁、坚强、热心、严谨、冷静、攀登、雄心、壮志、淡泊'.split(
    '、',
  )
const rightName =
  '香蕉、菠萝、西瓜、柠檬、樱桃、草莓、黑莓、葡萄、芒果、木瓜、杏子、石榴、榴莲、猕猴桃、荔枝、青梅、菠萝蜜、黑加仑、神秘果、含羞果、蔓越莓、百香果、哈密瓜、沙棘、紫貂、云豹、野马、野牛、藏羚、河狸、金丝猴、大熊猫、丹顶鹤、梅花鹿、野牦牛、白鹳、绿孔雀、信天翁、棕熊、猞猁、雪兔、小灵猫、彩鹳、鸳鸯、斑马、北极狐、无尾熊、灵猫、海豚、信天翁、啄木鸟、海狮、蝴蝶、蜻蜓、珊瑚、草履虫'.split(
    '、',
  )

const pick = (words: readonly string[]) => words[Math.floor(Math.random() * words.length)]

export const generatedName = () => `${pick(leftName)}的${pick(rightName)}`

/** Returns the length limit for an edited name: lower with Chinese characters, which are wider. */
export const nameLimit = (name: string) => (/[\u4e00-\u9fff]/.test(name) ? 6 : 10)
