import deamondsAndGlanmour from './deamondsAndGlanmour.vue'
import experienceAndRank from './experienceAndRank.vue'
import shareGoodFriend from './shareGoodFriend.vue'

/** Tabs that guides with `GuideTabs` show after the tab about their game. */
export const sharedTabs = [
  { id: 2, name: '经验和等级', panel: experienceAndRank },
  { id: 3, name: '钻石和魅力', panel: deamondsAndGlanmour },
  { id: 4, name: '分享好友', panel: shareGoodFriend },
] as const
