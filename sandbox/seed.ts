import { accountOf, addCharm, createPlayer, service } from './accounts'
import { addCheckInWinner } from './areas/rewards'
import { now } from './clock'
import { seedFamilies } from './families'
import { seedGoods } from './goods'
import { gifts, putInBag } from './gifts'
import { countMedal } from './medals'
import { recordGift } from './money/bills'
import { changeFollow } from './people'
import { archive, lobby, newBot } from './rooms'
import { party } from './rooms/party'
import type { RoomKind } from './rooms/kind'
import { playPast } from './rooms/pastGames'
import { autoStoryteller } from './rooms/story'
import { teamVote } from './rooms/teamVote'
import { type Group, groups, invitation, sendMessage } from './talks'
import { type Player, players, rooms } from './world'

const greetings = [
  '昨晚那局太精彩了！',
  '今天八点老地方见',
  '你的派西维尔演得真好',
  '缺一个人，来吗？',
]

const names = ['阿瑟', '小满', '老周', '林间', '大福', '星河', '石头', '南枝', '阿北', '可可']

/** Creates a demo player, who signs in with a number from 13800000001 to 13800000010. */
function createDemoPlayer(nickName: string, index: number): Player {
  const isMan = index % 2 === 0
  const player = createPlayer({
    nickName,
    sex: isMan ? 1 : 2,
    portrait: `/static/static1/AIHead/${isMan ? 'nan' : 'nv'}/${61 + (index >> 1)}.jpg`,
    signature: '今晚谁是刺客？',
    experience: 300 * (index + 1),
    games: 60 + index,
    wins: 34,
    coins: 8888,
    goldCoins: 500,
    charm: 900 * index,
  })
  const phone = `86138000000${String(index + 1).padStart(2, '0')}`
  Object.assign(accountOf(player), { phone, offeredWechat: true })
  for (const [medal, count] of [
    [1, 1],
    [6, 5],
    [9, 40],
    [4, 34],
    [3, 34],
  ])
    countMedal(player, medal, count)
  putInBag(player, 1, 20)
  seedGoods(player)
  player.record.userAsset.wealthNum = 600
  putInBag(player, 4, 3)
  return player
}

function befriend(player: Player, friend: Player, isMutual: boolean): void {
  changeFollow(player, friend, true)
  if (isMutual) changeFollow(friend, player, true)
}

let isSeeded = false

const groupId = 500_001

/** Creates a group chat of the demo players and four robots. */
function openGroup(demoPlayers: readonly Player[], robots: readonly Player[]): void {
  const group: Group = {
    groupId,
    name: '今晚酒馆见',
    avatar: '/static/logo.png',
    members: [...demoPlayers, ...robots.slice(0, 4)],
  }
  groups.set(groupId, group)
  sendMessage(robots[0], group, 'text', { content: '今晚谁在？' })
}

/** Rooms to which robots invite the demo players: a card game and a party. */
const roomsForInvitations = [3001, 7001]

const day = 24 * 3600_000

/** Adds some finished games to the history of the demo players. */
function rememberGames(demoPlayers: readonly Player[], robots: readonly Player[]): void {
  const play = (kind: RoomKind, people: readonly Player[], gId: number, daysAgo: number) =>
    playPast(kind, people, { gId, startedAt: now() - daysAgo * day }, { ...lobby, archive })
  // In storyteller games, nobody plays for absent players. Add seven robots, so that somebody acts.
  for (const [index, half] of [demoPlayers.slice(0, 5), demoPlayers.slice(5)].entries())
    play(autoStoryteller, [...half, ...robots.slice(0, 7)], 600_001 + index, 4)
  for (const daysAgo of [3, 2, 1]) play(teamVote, demoPlayers, 600_010 - daysAgo, daysAgo)
}

/** Adds gifts of the last three weeks, enough for more than one page. */
function rememberGifts(demoPlayers: readonly Player[], givers: readonly Player[]): void {
  const cheap = gifts().slice(0, 8)
  for (const to of demoPlayers)
    for (let index = 44; index >= 0; index--) {
      const gift = cheap[index % cheap.length]
      const count = 1 + (index % 3)
      addCharm(to, gift.charm_num * count)
      recordGift(
        givers[index % givers.length],
        to,
        gift,
        count,
        false,
        now() - (index + 1) * (day / 2),
      )
    }
}

/** Creates the demo players with friends, chats, games and gifts, and the families. Runs once. */
export function seed(): void {
  if (isSeeded) return
  isSeeded = true
  const robots = [...players.values()].filter((player) => player.isBot && player !== service)
  const hosts = [...lobby.rooms.values()].flatMap(({ kind, host }) =>
    kind === party && host ? [host] : [],
  )
  // These robots are in no room, so they can accept invitations.
  const friends = names.map(newBot)
  const demoPlayers = names.map(createDemoPlayer)
  demoPlayers.forEach((player, index) => {
    for (const host of [hosts[index], hosts[(index + 3) % hosts.length]])
      changeFollow(player, host, true)
    for (const turn of [0, 1, 2]) befriend(player, friends[(index + turn) % names.length], true)
    sendMessage(service, player, 'text', { content: '欢迎来到 Morvanti，祝你玩得开心！' })
    greetings.forEach((content, turn) => {
      const friend = robots[(index * 3 + turn) % robots.length]
      if (!friend) return
      befriend(player, friend, turn % 2 === 1)
      sendMessage(friend, player, 'text', { content })
      const card = invitation(rooms.byNumber(roomsForInvitations[turn]))
      if (card) sendMessage(friend, player, 'invite', card)
    })
  })
  openGroup(demoPlayers, robots)
  rememberGames(demoPlayers, robots)
  rememberGifts(demoPlayers, robots)
  robots.slice(0, 3).forEach(addCheckInWinner)
  // Pass the newest robots first: families create more robots, which are named like the oldest.
  seedFamilies(demoPlayers, robots.filter((player) => rooms.of(player)).reverse())
}
