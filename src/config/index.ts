import { $config, absolute, withoutSlash } from './hosts'

/** Settings of the build. `.env` lists them, with the values for the local servers. */
const env = import.meta.env

/** Signature parameter of almost every request. */
export const sig: string = env.VITE_SIG
export const agoraAppId: string = env.VITE_AGORA_APP_ID
/** Address at which the local servers transmit voices; undefined with an operator's servers. */
export const localVoice = env.SERVES_LOCALLY ? $config.ws : undefined
export const uploadGrant = absolute(env.VITE_UPLOAD_GRANT)
export const usePushService = env.VITE_PUSH_SERVICE === '1'
export const updateKey: string = env.VITE_UPDATE_KEY
export const hasTestTools = env.VITE_TEST_TOOLS === '1'
/** Rooms that show the test tools: one for team votes, one with the automatic storyteller. */
export const testRoom = 8264
export const autoTestRoom = 9946

export const appSource = 1
export const appName = 'Morvanti'
export const appWordage = 'Ostravel'
export const shareHref = absolute(env.VITE_SHARE_HREF)
export const shareInviteNewUser = absolute(env.VITE_SHARE_INVITE)
/** Web page for inviting others to the players' group or a family, or as friends. */
export const shareHrefInvite = absolute(env.VITE_SHARE_HREF_INVITE)
export const shareHrefPrize = absolute(env.VITE_SHARE_HREF_PRIZE)
/** Hosts whose https pages get the account key (`uId`), with which they can act for the player. */
export const keyHosts: readonly string[] = env.VITE_KEY_HOSTS.split(',').filter(Boolean)
export const shareImageUrl = absolute(env.VITE_SHARE_IMAGE)
export const shaerGroup = absolute(env.VITE_GROUP_PAGE)
/** Root address of some pictures, and of the sounds in rooms without a voice channel. */
export const musicUrl = withoutSlash(absolute(env.VITE_MUSIC_URL))
export const tournamentPage = absolute(env.VITE_TOURNAMENT_PAGE)
export const newbieGiftPack = absolute(env.VITE_NEWBIE_PAGE)
export const newYearPage = absolute(env.VITE_NEW_YEAR_PAGE)
export const firstBag = absolute(env.VITE_FIRST_BAG)
export const otherBags = absolute(env.VITE_OTHER_BAGS)
export const luckyBagPrizes: readonly string[] = env.VITE_PASS_PRIZES.split(',')
  .filter(Boolean)
  .map((address: string) => absolute(address))
export const lotteryOdds = absolute(env.VITE_LOTTERY_ODDS)
export const appYsZc = absolute(env.VITE_PRIVACY_PAGE)
export const appYhXy = absolute(env.VITE_AGREEMENT_PAGE)
export const appTXXY = absolute(env.VITE_WITHDRAWAL_PAGE)
export const appCustomerUrl = absolute(env.VITE_CUSTOMER_URL)
export const appCorpid: string = env.VITE_CORPID
export const supportMail: string = env.VITE_SUPPORT_MAIL
export const officialAccount: string = env.VITE_OFFICIAL_ACCOUNT

export { addressOf, type Host, hostOf } from './endpoints'
export { $config } from './hosts'
