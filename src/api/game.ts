import type {
  ActivityReply,
  BalanceReply,
  GiftListReply,
  RaffleReply,
  ResourcesReply,
  RoomActionReply,
  RoomListReply,
  RoomReply,
  SeatsReply,
  SyncStatus,
  WheelReply,
} from '@/records'
import { request } from '@/server/request'
import { type Fields, own, signed, sourced } from './call'

export const game = {
  submitAction: (
    p: Fields<
      | 'uId'
      | 'gId'
      | 'zId'
      | 'actionType'
      | 'seqId'
      | 'yUId'
      | 'ySeqId'
      | 'vote'
      | 'lastMId'
      | 'source'
    >,
  ) => request<RoomActionReply>('g/submitaction', signed(p)),
  roomAction: (p: Fields<'uId' | 'actionType' | 'zId' | 'fastType' | 'source' | 'gameType'>) =>
    request<RoomReply>('z/zroomaction', signed(p)),
  checkStartGame: (p: Fields<'uId' | 'deviceId' | 'appSource'>) =>
    request<SyncStatus>('sync/status', signed(p)),
  getGiftList: (p: Fields<'uId' | 'page' | 'pageNum'>) =>
    request<GiftListReply>('sys/giftlist', signed(p)),
  userGiftBag: (p: Fields<'uId'>) => request<GiftListReply>('u/usergiftbag', signed(p)),
  sendGift: (p: Fields<'giftArr'>) => request<BalanceReply>('g/sgift', signed(p), 'POST'),
  sendDanMu: (p: Fields<'uId' | 'gId' | 'content' | 'localMId'>) => request('g/sdan', signed(p)),
  sendProcess: (p: Fields<'uId' | 'gId' | 'content' | 'localMId'>) =>
    request('g/ostravelspublic', signed(p)),
  interest: (p: Fields<'uId' | 'yUId' | 'actionType' | 'gId' | 'option'>) =>
    request('fl/flaction', signed(p)),
  flaction: (p: Fields<'uId' | 'yUId' | 'actionType'>) => request('fl/flaction', p),
  activityList: () => request<ActivityReply>('sys/activity', sourced(signed())),
  checkFriendTolvane: (p: Fields<'uId' | 'firendStatus' | 'page'>) =>
    request<RoomListReply>('z/Roomlist', signed(p)),
  changeRoomType: (p: Fields<'uId' | 'zId' | 'type'>) => request('z/changeroomtype', signed(p)),
  changeRoomRole: (p: Fields<'uId' | 'zId' | 'roleConfig'>) =>
    request('z/changeroomrole', signed(p)),
  setRoomBg: (p: Fields<'uId' | 'zId' | 'goods_index'>) =>
    request('z/changeroombackground', signed(p)),
  gameBSpell: (p: Fields<'uId' | 'zId' | 'type'>) => request('g/parcel', signed(p)),
  bulletin: (p: Fields<'zId' | 'uId' | 'bulletin'>) => request('z/bulletin', signed(p)),
  showBulletin: (p: Fields<'zId' | 'uId'>) => request('z/Showbulletin', signed(p)),
  getSpectateList: (gId: string | number) =>
    request<SeatsReply>('g/spectatorlist', own(signed({ gId }))),
  Ostravelchangehost: (p: Fields<'uId' | 'gId' | 'yUId'>) =>
    request('g/Ostravelchangehost', signed(p)),
  selectRole: (p: Fields<'uId' | 'roleId' | 'gId'>) => request('g/selectrole', signed(p)),
  tSubmit: (p: Fields<'uId' | 'gId' | 'actionType' | 'seqIds' | 'vote'>) =>
    request('g/tsubmit', signed(p)),
  seqaction: (p: Fields<'uId' | 'gId' | 'actionType' | 'seqId'>) => request('g/Seqaction', p),
  preAttack: (p: Fields<'uId' | 'gId' | 'seqId'>) => request('g/Preattack', signed(p)),
  attack: (p: Fields<'uId' | 'gId' | 'seqId'>) => request('g/attack', signed(p)),
  godCheck: (p: Fields<'uId' | 'gId' | 'seqId'>) => request('g/check', signed(p)),
  useAddTime: (p: Fields<'uId' | 'gId'>) => request('g/vaddtime', signed(p)),
  getTurntable: (uId: string) => request<WheelReply>('g/turntable', signed({ uId })),
  lottery: (p: Fields<'uId' | 'raffle_nums'>) => request<RaffleReply>('g/raffle', signed(p)),
  changeNeedTutorial: (uId: string) => request('g/completeteach', signed({ uId })),
  reportMedal: (id: number) => request('u/Clearmedalnotice', own(signed({ id }))),
  getDownloadData: () => request<ResourcesReply>('sys/resources', signed()),
  ostravelRoleRandom: (p: Fields<'uId' | 'zId' | 'nums'>) =>
    request('g/ostravelrolerandom', signed(p)),
  changeOstravelRoomRole: (p: Fields<'uId' | 'zId' | 'roleConfig' | 'drunkardShowRoleId'>) =>
    request('z/changeostravelroomrole', signed(p)),
  ostravelLaunchVote: (p: Fields<'uId' | 'gId' | 'ySeqId'>) =>
    request('g/Ostravellaunchvote', signed(p)),
  ostravelDNSwitch: (p: Fields<'uId' | 'gId'>) => request('g/Ostraveldnswitch', signed(p)),
  ostravelSetDie: (p: Fields<'uId' | 'gId' | 'ySeqId' | 'type'>) =>
    request('g/Ostravelsetdie', signed(p)),
  ostravelSetStopVote: (p: Fields<'uId' | 'gId' | 'ySeqId' | 'type'>) =>
    request('g/Ostravelsetstopvote', signed(p)),
  ostravelSetSpeak: (p: Fields<'uId' | 'gId' | 'ySeqId' | 'type'>) =>
    request('g/Ostravelsetspeak', signed(p)),
  ostravelOver: (p: Fields<'uId' | 'gId' | 'type'>) => request('g/Ostravelover', signed(p)),
  ostravelGetSpyContent: (p: Fields<'uId' | 'gId'>) =>
    request('g/Ostravelgetspycontent', signed(p)),
}
