/*
 * Supplies the lobby with banners, the next tournament and some faces of participants, without
 * sign-in. The replies are built anew for each request, so the start of the tournament moves on
 * with the clock.
 */
import type { ActivityRecord, BannerEntry } from '../../src/records'
import { now } from '../clock'
import { site } from '../site'
import { withoutSignIn, type Player, players, type Routes } from '../world'

/**
 * Both link fields carry the same target. Without a third argument, the id stays undefined.
 */
const banner = (picture: string, target: string, acitivity_id?: number): BannerEntry => ({
  cover: `/static/static1/home/banner_${picture}.png`,
  tolvane_link_url: target,
  ostravel_link_url: target,
  acitivity_id,
})

const banners = () => [
  banner('newYear', '/pages/activity/newYear/newYear'),
  banner('lanterns', '/pages/activity/happyDragonBoatFestival/index', 1),
  banner('weekend', '/pages/affair/webView/webView'),
  banner('medals', '/pages/commonly/medal/medal'),
  banner('group', '/pages/affair/sharePage/sharePage'),
  banner('newbie', `${site.origin}/web/newbie`),
  banner('pass', '/pages/commonly/honorCheckIn/honorCheckIn'),
  banner('contest', '/pages/activity/clearBright/clearBright'),
]

const hour = 60 * 60 * 1000

/** Returns the start of the next tournament weekend: Saturday at 19:00. */
const nextTournament = (): number => {
  const start = new Date(now())
  start.setHours(19, 0, 0, 0)
  // Starts from 19:00 today and moves on by days until it reaches a Saturday that isn't past. On a
  // Saturday at 18:00 the result is the same day; at 20:00 today's start is over, and seven steps
  // lead to the next Saturday.
  while (start.getDay() !== 6 || start.getTime() < now()) start.setTime(start.getTime() + 24 * hour)
  return start.getTime()
}

const tournament = (): ActivityRecord => ({
  activityId: 1,
  activityName: '周末奖金赛',
  activityDueDate: '每周六、周日 19:00-22:00',
  activityOtherTips: '在任意房间完成三局即可参与瓜分奖金',
  activityUrl: `${site.origin}/web/tournament?from=app`,
  activityStartTimestamp: nextTournament(),
})

/**
 * Reduces a player to what the lobby shows. The list takes at most eight robots: `slice(1, 9)`
 * skips the first one in the order of `players`.
 */
const face = ({ record: { userBase } }: Player) => ({
  portrait: userBase.cdnPortraitUrl,
  nick_name: userBase.nickName,
})

/** Banners and the next tournament, for the lobby. */
export const lobby: Routes = {
  'sys/commonpic': withoutSignIn(() => ({ picList: banners() })),
  'sys/activity': withoutSignIn(() => ({
    activityData: tournament(),
    joinUserList: [...players.values()]
      .filter(({ isBot }) => isBot)
      .slice(1, 9)
      .map(face),
  })),
}
