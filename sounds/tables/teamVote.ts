/*
 * Builds the speech of the team vote game. Announcements are pieces in the narrator's voice that
 * name a seat or a phase, while each role has its own table and speaker. Role files have their
 * names written out, so the order of the roles doesn't matter. `make.ts` copies `good_success`,
 * `bad_success` and `sel_kill` to a second folder and throws if one of them is missing, so
 * renaming them here needs a change there too.
 */
import { lines } from '../speech'

/**
 * File names count from 0, but the spoken numbers from 1: `0` is 一号, `0player` is 一号玩家 and
 * `9player` is 十号玩家. Spreading the string works because each number up to 十 is one character; 十一
 * would become two seats.
 */
const seats = Object.fromEntries(
  [...'一二三四五六七八九十'].flatMap((number, seat) => [
    [`${seat}`, `${number}号`],
    [`${seat}player`, `${number}号玩家`],
  ]),
)

/** Announcements. The app plays several of them in a row, such as 三号玩家, 请组队. */
const phases = {
  game_start: '游戏开始。',
  set_team: '是队长，请组队。',
  qiangzhilun: '强制轮！这支队伍再不通过，坏人就赢了。',
  qiangzhilun_fail: '强制轮，组队失败，坏人获胜。',
  baohulun: '保护轮，要有两张失败票，任务才会失败。',
  team_talk: '请各位玩家轮流发言。',
  leader_sure_team: '请队长确认队伍。',
  team_vote: '请投票，票数过半，队伍通过。',
  team_fail: '组队失败，下一位队长组队。',
  team_success: '组队成功。',
  team_success_please_task: '请队员做任务。',
  task_success: '任务成功。',
  task_fail: '任务失败。',
  god: '持有女神，',
  sel_player: '请选择一名玩家，查验阵营。',
  next_god: '接过女神。',
  kill_bad_talk: '坏人现身，请商量刺杀谁。',
  sel_kill: '请选择刺杀目标。',
  kill_fail: '刺杀梅林失败。',
  kill_success: '刺杀梅林成功。',
  good_success: '好人获胜！',
  bad_success: '坏人获胜！',
}

/**
 * The effects also put files such as `task_success_bgm` and `assassinate` into this folder. A name
 * used there can't be used here: `make.ts` throws at the second sound with the same path.
 */
const folder = 'gameMusic'

/**
 * Texts that each role says: `-4000` when roles are dealt, `-12000` after the game. Most roles say
 * `-12000-1` after three failed missions or a hit on Merlin, and `-12000-2` after a missed
 * assassination; `hld` and `huaiL` do the opposite. Roles that have `-12000-3` say it after the
 * last team was rejected.
 */
const roleLines = [
  lines(
    folder,
    {
      'ml-4000-1': '你是梅林。你看得见坏人，可别让刺客看见你。',
      'ml-4000-2': '你是梅林。悄悄指路，藏好自己。',
      'ml-12000-1': '每一次任务，我都看在眼里。',
      'ml-12000-2': '刺客的刀，终究还是举起来了。',
      'ml-12000-3': '看得见坏人，却等不到一支队伍。',
    },
    { pitch: 18, speed: 165 },
  ),
  lines(
    folder,
    {
      'hld-4000-1': '你是黑老大。连梅林也看不见你。',
      'hld-4000-2': '你是黑老大。低调一点，没人会怀疑你。',
      'hld-12000-1': '这一刀，可是我点的头。',
      'hld-12000-2': '这座城里的事，我说了算。',
    },
    { pitch: 5, speed: 165 },
  ),
  lines(
    folder,
    {
      'pai-4000-2': '你是派西维尔。两位梅林，只有一位是真的。',
      'pai-12000-1': '为了圆桌，我走完了每一程。',
      'pai-12000-2': '梅林，我的盾牌挡在你身前。',
      'pai-12000-3': '剑已出鞘，队伍却没有出发。',
    },
    { pitch: 45, speed: 190 },
  ),
  lines(
    folder,
    {
      'mgn-4000-1': '你是莫甘娜。装成梅林，骗过派西维尔。',
      'mgn-4000-2': '你是莫甘娜。今晚，你才是梅林。',
      'mgn-12000-1': '我的幻术，你们看穿了吗？',
      'mgn-12000-2': '谁是真梅林，刀知道答案。',
    },
    { pitch: 75, speed: 175 },
  ),
  lines(
    folder,
    {
      'ck-4000-1': '你是刺客。找出梅林，最后一刀归你。',
      'ck-4000-2': '你是刺客。听他们说话，记住那双眼睛。',
      'ck-12000-1': '影子里的人，笑到了最后。',
      'ck-12000-2': '梅林，你真会藏。',
      'ck-12000-3': '他们自己乱了，我等着就好。',
    },
    { pitch: 28, speed: 200 },
  ),
  lines(
    folder,
    {
      'abl-4000-1': '你是奥伯伦。同伴不认识你，你也不认识同伴。',
      'abl-12000-1': '我独来独往，谁也不欠。',
      'abl-12000-2': '原来，你们才是我的同伴。',
    },
    { pitch: 60, speed: 170 },
  ),
  lines(
    folder,
    {
      'zy-4000-1': '你是爪牙。混进队伍，保护刺客。',
      'zy-12000-1': '混进队伍，我最拿手。',
      'zy-12000-2': '老大动刀，我来放风。',
    },
    { pitch: 55, speed: 215 },
  ),
  lines(
    folder,
    {
      'zc-4000-1': '你是忠臣。用推理，找出你的同伴。',
      'zc-12000-1': '我尽力了，为了圆桌。',
      'zc-12000-2': '梅林，我愿替你挡这一刀。',
      'zc-12000-3': '只要我们互相信任，就能出发。',
    },
    { pitch: 50, speed: 185 },
  ),
  lines(
    folder,
    {
      'haoL-4000-1': '你是好兰斯洛特。命运一转，你也许会换边。',
      'haoL-12000-1': '我的剑，属于圆桌。',
      'haoL-12000-2': '兄弟，放下你的刀吧。',
    },
    { pitch: 40, speed: 180 },
  ),
  lines(
    folder,
    {
      'huaiL-4000-1': '你是坏兰斯洛特。命运一转，你也许会换边。',
      'huaiL-12000-1': '兄弟，你拦不住这一刀。',
      'huaiL-12000-2': '圆桌，早就容不下我了。',
    },
    { pitch: 25, speed: 180 },
  ),
]

/**
 * Seats and phases get the default speaker, the narrator. Each role's call has returned a list of
 * its own, so `flat` joins these lists.
 */
export const teamVoteLines = [...lines(folder, { ...seats, ...phases }), ...roleLines.flat()]
