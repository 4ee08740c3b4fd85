import { open, type Routes } from '../world'

/** What the tabs ask for before anything is played. */
export const lobby: Routes = {
  'sys/commonpic': open(() => ({ picList: [] })),
  'z/amuseroomlist': () => ({ zroomList: [] }),
  'sys/activity': open(() => ({ activityData: {}, joinUserList: [] })),
}
