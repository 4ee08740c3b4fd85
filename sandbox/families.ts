/*
 * Keeps the families in memory, with their members, applications and points, and builds the
 * records that describe them to the app. Membership is stored twice, in the family's `members` and
 * in the player's `family_id`, so `createClub`, `admit`, `dismiss` and `leaveFamily` change both
 * together. `apply` admits at once if the family is open, and otherwise stores an application.
 * Points pass through `addActivity` into the totals that levels and rankings read. `seedFamilies`
 * expects an empty map, because it finds families by their position.
 */
import type { Family, FamilyItem, FamilyMember } from '../src/records'
import { medalPicture } from './medals'
import { createPlayer } from './accounts'
import { after, now } from './clock'
import { today } from './progress'
import { botProfiles } from './rooms/botProfiles'
import { type Player, Refusal, rooms } from './world'

interface Application {
  readonly id: number
  readonly player: Player
}

/** A family, which is a club of players. */
interface Club {
  readonly id: number
  name: string
  notice: string
  picture: string
  /**
   * Is in `members` as well.
   */
  leader: Player
  /**
   * Must be in `members` too, which is the set that counts towards the limit.
   */
  readonly vices: Set<Player>
  readonly members: Set<Player>
  /**
   * Keyed by application ID, not by player.
   */
  readonly applications: Map<number, Application>
  /** Whether players can join without a manager's approval. */
  isOpen: boolean
  invites: boolean
  elderLevel: number
  experience: number
  /**
   * Points by day, with the text from `today()` as key.
   */
  readonly activity: Map<string, number>
  /**
   * Day of each player's last check-in.
   */
  readonly checkedInOn: Map<Player, string>
  /**
   * Points that each player has brought in. They stay when the player leaves.
   */
  readonly contributions: Map<Player, number>
}

const maxMembers = 60
const experiencePerLevel = 1000
const robotAcceptDelay = 20_000

export const clubs = new Map<number, Club>()
/**
 * Families and applications share this counter, so no ID stands for both. The first family gets
 * 20301.
 */
let lastId = 20_300

/** Removes a player's applications, e.g. when the player joins a family or deletes the account. */
function withdraw(player: Player): void {
  // Searches all families, since a player can have applied to several.
  for (const { applications } of clubs.values())
    for (const [id, one] of applications) if (one.player === player) applications.delete(id)
}

/**
 * The leader must not belong to a family yet: `family_id` is overwritten here, and an old family
 * would keep the player in its `members`.
 */
function createClub(leader: Player, name: string, notice: string, picture: string): Club {
  const club: Club = {
    id: ++lastId,
    name,
    notice,
    picture,
    leader,
    vices: new Set(),
    members: new Set([leader]),
    applications: new Map(),
    isOpen: false,
    invites: false,
    elderLevel: 1,
    experience: 0,
    activity: new Map(),
    checkedInOn: new Map(),
    contributions: new Map(),
  }
  clubs.set(club.id, club)
  withdraw(leader)
  leader.record.userBase.family_id = club.id
  return club
}

export function clubById(id: number | string | undefined): Club {
  // A missing or malformed ID becomes NaN, which is no key of the map, so it ends in the same
  // refusal as an unknown one.
  const club = clubs.get(Number(id))
  if (!club) throw new Refusal(500, '家族不存在')
  return club
}

/**
 * Undefined for a player who has left a family: `family_id` is 0 then, which is no family's ID.
 */
export const clubOf = (player: Player) => clubs.get(player.record.userBase.family_id)

export const isManager = ({ leader, vices }: Club, player: Player) =>
  player === leader || vices.has(player)

/** Returns a family. Refuses players who aren't its leader or a vice leader. */
export function clubManagedBy(id: number | string | undefined, player: Player): Club {
  const club = clubById(id)
  if (!isManager(club, player)) throw new Refusal(500, '只有族长和副族长可以管理家族')
  return club
}

export function admit(club: Club, player: Player): void {
  // Both checks come before the first change, so a refusal leaves family and player as they were.
  if (clubOf(player)) throw new Refusal(500, '对方已加入其他家族')
  if (club.members.size >= maxMembers) throw new Refusal(500, '家族人数已满')
  club.members.add(player)
  player.record.userBase.family_id = club.id
  withdraw(player)
}

export function dismiss(club: Club, player: Player): void {
  if (!club.members.has(player)) throw new Refusal(500, '他不是家族成员')
  if (player === club.leader) throw new Refusal(500, '族长不能离开家族')
  club.members.delete(player)
  club.vices.delete(player)
  player.record.userBase.family_id = 0
}

/** Call when an account is deleted. A leader's family gets a new leader, or is deleted if empty. */
export function leaveFamily(player: Player): void {
  withdraw(player)
  const club = clubOf(player)
  if (!club) return
  club.members.delete(player)
  club.vices.delete(player)
  player.record.userBase.family_id = 0
  if (player !== club.leader) return
  // Sets keep insertion order, so the heir is the earliest vice leader, or else the earliest
  // member. The old leader must be removed before this, or could be picked again.
  const [heir] = [...club.vices, ...club.members]
  if (!heir) return void clubs.delete(club.id)
  club.leader = heir
  club.vices.delete(heir)
}

export function apply(club: Club, player: Player): void {
  if (clubOf(player)) throw new Refusal(500, '你已经加入了家族')
  if (club.members.size >= maxMembers) throw new Refusal(500, '家族人数已满')
  if (club.isOpen) return admit(club, player)
  // A repeated application is ignored without an error, which keeps one per player in the list.
  if ([...club.applications.values()].some((one) => one.player === player)) return
  // The delayed callback below needs this ID: `delete` returns false if the application is gone by
  // then, and the player isn't admitted. The player may also have joined another family meanwhile,
  // hence the check of `clubOf`.
  const id = ++lastId
  club.applications.set(id, { id, player })
  // Robots that lead a family accept applications after a while.
  if (club.leader.isBot)
    after(
      robotAcceptDelay,
      () => club.applications.delete(id) && !clubOf(player) && admit(club, player),
    )
}

/**
 * Adds the same points to the family's lasting total, to the sum of today, from which the weekly
 * ranking is made, and to the player's contribution.
 */
const addActivity = (club: Club, player: Player, points: number) => {
  club.experience += points
  club.activity.set(today(), (club.activity.get(today()) ?? 0) + points)
  club.contributions.set(player, (club.contributions.get(player) ?? 0) + points)
}

export function checkIn(club: Club, player: Player): void {
  if (!club.members.has(player)) throw new Refusal(500, '你不是家族成员')
  if (club.checkedInOn.get(player) === today()) throw new Refusal(500, '今天已经签到过了')
  club.checkedInOn.set(player, today())
  addActivity(club, player, 10)
}

/**
 * Three packs give 150 points, as much as 15 check-ins.
 */
export const refuel = (club: Club, player: Player, packs: number) =>
  addActivity(club, player, 50 * packs)

const week = 7 * 24 * 3600_000
/**
 * The day must be a text that `Date.parse` can read: NaN would fail the comparison, and the points
 * of that day would be left out.
 */
const isThisWeek = (day: string) => Date.parse(day) > now() - week

/** Returns all families with their points, of the last seven days or in total, best first. */
export const ranking = (ofWeek: boolean) =>
  [...clubs.values()]
    .map((club) => ({ club, total: ofWeek ? weekOf(club) : club.experience }))
    .sort((a, b) => b.total - a.total)

const weekOf = ({ activity }: Club) =>
  [...activity].reduce((sum, [day, points]) => sum + (isThisWeek(day) ? points : 0), 0)

/**
 * 1999 points are still level 1, and 2000 are level 2. `max` lifts families with fewer than 1000
 * points to level 1.
 */
const levelOf = ({ experience }: Club) => Math.max(1, Math.floor(experience / experiencePerLevel))

const portraitOf = ({ record }: Player) => ({ portrait: record.userBase.cdnPortraitUrl })

/** Returns the members of a family: leader, vice leaders, then all others. */
export const membersOf = (club: Club) =>
  [...club.members].sort((a, b) => roleIn(club, a) - roleIn(club, b))

/**
 * The number is both the sort key in `membersOf` and the `role_id` sent to the app, so a change
 * affects both.
 */
const roleIn = ({ leader, vices }: Club, player: Player) =>
  player === leader ? 1 : vices.has(player) ? 2 : 3

/**
 * `can_track` is 0 for a player in no room, because the missing type isn't equal to 0.
 */
export const memberItem = (club: Club, player: Player): FamilyMember => ({
  ...portraitOf(player),
  user_id: player.record.userBase.tolvaneId,
  nick_name: player.record.userBase.nickName,
  sex: player.record.userBase.sex,
  exp_level_num: player.record.userOutcome.expLevelNum,
  role_id: roleIn(club, player),
  can_track: rooms.of(player)?.type === 0 ? 1 : 0,
})

/**
 * The level stops at 18 here, unlike in `familyFor`. `is_join` tells that the viewer has applied,
 * not that the viewer is a member.
 */
export const listItem = (club: Club, viewer: Player): FamilyItem => ({
  family_id: club.id,
  family_name: club.name,
  portrait: club.picture,
  exp_level_num: Math.min(18, levelOf(club)),
  nick_name: club.leader.record.userBase.nickName,
  member_count: club.members.size,
  max_member_count: maxMembers,
  is_join: [...club.applications.values()].some(({ player }) => player === viewer) ? 1 : 0,
})

/** Medals that a family gets at certain levels. */
const emblems = [
  { level: 3, medal: '酒馆常客' },
  { level: 5, medal: '慷慨之心' },
  { level: 8, medal: '常胜将军' },
]

export function familyFor(club: Club, viewer: Player): Family {
  const hasApplied = [...club.applications.values()].some(({ player }) => player === viewer)
  const canControl = isManager(club, viewer)
  const isMember = club.members.has(viewer)
  // The rank is that of the last seven days, counted from 1. `family_experience_next` is the total
  // at which the next level starts: a family with 2500 points has level 2 and needs 3000. Only
  // managers see how many applications wait.
  return {
    family_id: club.id,
    family_name: club.name,
    family_level: levelOf(club),
    family_desc: club.notice,
    family_image: club.picture,
    nick_name: club.leader.record.userBase.nickName,
    member_count: club.members.size,
    max_member_count: maxMembers,
    family_day_activation: club.activity.get(today()) ?? 0,
    family_rank: ranking(true).findIndex((one) => one.club === club) + 1,
    family_experience: club.experience,
    family_experience_next: experiencePerLevel * (levelOf(club) + 1),
    user_contribution: club.contributions.get(viewer) ?? 0,
    family_master_member: membersOf(club).slice(0, 6).map(portraitOf),
    family_medal: emblems
      .filter(({ level }) => levelOf(club) >= level)
      .map(({ medal }) => ({ portrait: medalPicture(medal) })),
    wait_examine_nums: canControl ? club.applications.size : 0,
    can_control: canControl ? 1 : 0,
    cur_user_canjoin: !clubOf(viewer) && !hasApplied ? 1 : 0,
    show_signin_pop: isMember && club.checkedInOn.get(viewer) !== today() ? 1 : 0,
    is_examine: club.isOpen ? 1 : 0,
    auto_invite: club.invites ? 1 : 0,
    elder_limit_level: club.elderLevel,
  }
}

/**
 * All robots here share one iterator, so each takes the next profile.
 */
const profiles = botProfiles()
const robot = () => createPlayer(profiles.next().value)

/** Creates a player's family. Five robots apply to it, one every 15 seconds. */
export function createClubWithApplicants(
  leader: Player,
  name: string,
  notice: string,
  picture: string,
): void {
  const club = createClub(leader, name, notice, picture)
  // Each robot is created only when its turn comes, the last one after 75 seconds.
  for (let turn = 1; turn <= 5; turn += 1) after(15_000 * turn, () => apply(club, robot()))
}

const names =
  '圆桌夜谈会 北城骑士团 好人联盟 梅林的茶会 刺客俱乐部 半夜敲钟 忠臣不说谎 酒馆常客 第七张牌 雾港船队 月下密语 南瓜马车 守夜人 票型研究所 三杯通大道 坏人别装了 晚风小队 猫头鹰邮局 红烛会 听雨轩 风车村 老船长的船 星野 打烊之后'.split(
    ' ',
  )

/**
 * Creates the first families. Of the demo players, the second leads a family, the third is a vice
 * leader and the fourth a member. Robots from the rooms (`roomRobots`) join families, too.
 */
export function seedFamilies(
  [, leader, vice, member]: readonly Player[],
  roomRobots: readonly Player[],
): void {
  names.forEach((name, index) => {
    const isOfDemoPlayer = index === 1 && leader
    const club = createClub(
      isOfDemoPlayer ? leader : robot(),
      name,
      '每晚八点准时开局，新人有老玩家带。输赢不重要，嘴硬最重要；开麦要礼貌，复盘不翻旧账。',
      `/static/static1/AIHead/${index % 2 ? 'nv' : 'nan'}/${10 + index}.jpg`,
    )
    // Opens the families at index 2, 5, 8 and so on. The demo player's, at index 1, stays closed,
    // so the three robots below leave applications instead of joining at once.
    club.isOpen = index % 3 === 2
    // Points fall evenly along the 24 names: the first family gets 750 × 24 + 340 = 18340, which
    // is level 18, and the last 1090, which is level 1.
    club.experience = 750 * (names.length - index) + 340
    club.activity.set(today(), 60 * (names.length - index))
    // The first family gets 45 members, the others 3 to 11: index 4 gives 3 + 20 % 9 = 5. The
    // minimum of 3 has room for the leader and two robots from the rooms, who join before new
    // robots fill the rest.
    const size = index === 0 ? 45 : 3 + ((index * 5) % 9)
    for (const robotInRoom of roomRobots.slice(2 * index, 2 * index + 2)) admit(club, robotInRoom)
    while (club.members.size < size) admit(club, robot())
    if (isOfDemoPlayer) for (let turn = 0; turn < 3; turn += 1) apply(club, robot())
  })
  // A map keeps insertion order, so these are the first and third families created above. The
  // second belongs to the demo player who leads it.
  const [biggest, , third] = [...clubs.values()]
  if (vice) {
    admit(biggest, vice)
    biggest.vices.add(vice)
  }
  if (member) admit(third, member)
}
