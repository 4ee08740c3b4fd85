import type { FollowActionReply, MedalListReply, SyncStatus } from './account'
import type { CardGameStatus } from './cards'
import type {
  ActivityBoxesReply,
  FamilyApplicationsReply,
  FamilyListReply,
  FamilyMembersReply,
  FamilyRankReply,
  FamilyReply,
  FamilyTasksReply,
} from './family'
import type {
  FestivalRaffleReply,
  FestivalTasksReply,
  NewYearReply,
  TypeActivityReply,
} from './festival'
import type { Friend } from './friend'
import type { BalanceReply, GiftListReply, RaffleReply, WheelReply } from './gift'
import type { InviteListReply, OwnInviteReply, QrcodeReply } from './invite'
import type { ActivityReply, BannerReply, RoomListReply } from './lobby'
import type { MessageReply } from './message'
import type { InviteReward } from './notice'
import type { ContestReply, OrderResultReply, PassPacksReply, SignBonusReply } from './offers'
import type { GradeReply, RankReply } from './rank'
import type { GameLogReply, StorytellerReplay, TeamVoteReplay } from './replay'
import type { VoiceTokenReply, WalletReply } from './reply'
import type { GameOverRes } from './result'
import type { Sent } from './sent'
import type { RoomActionReply, RoomReply, StorytellerStatus, StorytellerVoteRound } from './room'
import type {
  BagReply,
  ChargeRecordsReply,
  DonateRecordsReply,
  GoodsListReply,
  GoodsTypesReply,
  ItemListReply,
  PayOrderReply,
  PayVerifyReply,
} from './shop'
import type { PictureReply, SignIn, UpdateReply } from './signIn'
import type { BulletinReply, RoleBoardReply, ScriptConfig, SpyContentReply } from './storyteller'
import type { GroupDetail, TalkItem, TalkRecords } from './talk'
import type { TaskListReply } from './task'
import type { TeamVoteStatus } from './teamVote'
import type { FileTableReply, ResourcesReply, VersionReply } from './update'
import type { SeatsReply, UserLists } from './user'

/**
 * All requests to the game server, with the fields that an accepted reply has beside `error`.
 * `void` = no other fields. Paths are spelled as the server expects them.
 */
export interface Replies {
  // The app's files and versions
  'sys/version': VersionReply
  'sys/file': FileTableReply
  'sys/resources': ResourcesReply
  'sys/report': void

  // Signing in and out
  'sys/vcode': void
  'sys/login': SignIn
  'sys/wxlogin': SignIn
  'sys/qlogin': SignIn
  'sys/bindphone': SignIn
  'sys/bindwechat': void
  'sys/logout': void
  'sys/loginoff': void

  // The player's account
  'sync/status': SyncStatus
  'sync/youngpass': void
  'sync/position': void
  'u/wallet': WalletReply
  'u/update': UpdateReply
  'u/updatesex': void
  'u/Idcard': void
  's/renewpic': PictureReply
  'g/completeteach': void

  // Other players, medals and rankings
  'u/userlistaction': UserLists[keyof UserLists]
  'fl/flaction': FollowActionReply
  'u/medallist': MedalListReply
  'u/Clearmedalnotice': void
  'u/gradelist': GradeReply
  's/ranklist': RankReply

  // Invitations
  'sys/fetchinvatecode': OwnInviteReply
  'sys/fetchinvatelist': InviteListReply
  'sys/qrcode': QrcodeReply
  'sync/share': void
  'U/bindInviteCode': InviteReward

  // The lobby
  'sys/commonpic': BannerReply
  'sys/activity': ActivityReply
  'z/Roomlist': RoomListReply
  'z/Amuseroomlist': RoomListReply
  'z/zroomaction': RoomReply
  'z/Createamuse': RoomReply

  // Families
  'family/create': void
  'family/familylist': FamilyListReply
  'family/familyinfo': FamilyReply
  'family/join': void
  'family/waitexamine': FamilyApplicationsReply
  'family/examine': void
  'family/memberlist': FamilyMembersReply
  'family/detachment': void
  'family/commission': void
  'family/signin': void
  'family/refuel': void
  'family/ranklist': FamilyRankReply
  'family/update': void
  'task/taskfamilydailylist': FamilyTasksReply

  // Money
  'pay/new': PayOrderReply
  'pay/apple/verify': PayVerifyReply
  'pay/apple/abnormal': void
  'pay/activityresult': OrderResultReply
  'fl/chargerecord': ChargeRecordsReply
  'fl/donaterecord': DonateRecordsReply
  'u/Withdrawalinfo': void
  'u/Withdrawal': void
  'u/Exchange': void

  // The shop and the bag
  'mall/itemlist': ItemListReply
  'mall/typelist': GoodsTypesReply
  'mall/shoplist': GoodsListReply
  'mall/buy': void
  'u/userbag': BagReply
  'u/userbagequip': void

  // Gifts and the lucky wheel
  'sys/giftlist': GiftListReply
  'u/usergiftbag': Pick<GiftListReply, 'giftList'>
  'g/sgift': BalanceReply
  'g/turntable': WheelReply
  'g/raffle': RaffleReply

  // Tasks, rewards and offers
  'task/taskdailylist': TaskListReply
  'task/taskgrowuplist': TaskListReply
  'task/taskreceivereward': void
  'task/taskactivityboxlist': ActivityBoxesReply
  'task/taskreceiveactivitybox': void
  'u/Signin': void
  'u/receivebonus': void
  'u/Receiveregbonus': void
  'u/Sharebonus': void
  'u/signbonuslist': SignBonusReply
  'u/signwarorder': void
  'mall/warorderlist': PassPacksReply
  'mall/firstchargereceive': void
  'mall/morvanti': ContestReply

  // Festivals
  'g/Newyearturntable': NewYearReply
  'g/Newyearraffle': FestivalRaffleReply
  'g/Newyeartypeactivity': TypeActivityReply
  'g/Newyeartyperaffle': FestivalRaffleReply
  'task/Newyeartasklist': FestivalTasksReply
  'task/Sharetaskreport': void

  // Every room
  'g/submitaction': RoomActionReply
  'g/spectatorlist': Sent<SeatsReply>
  'g/sdan': void
  'g/parcel': void
  'z/changeroomtype': void
  'z/changeroomrole': void
  'z/changeroombackground': void
  'z/Changeroomztype': void
  'sys/agoratoken': VoiceTokenReply

  // Team-vote games
  'g/selectrole': void
  'g/tsubmit': void
  'g/Seqaction': void
  'g/Preattack': void
  'g/attack': void
  'g/check': void
  'g/vaddtime': void
  'g/spublic': void
  'g/Overspeech': void
  'g/overteamdis': void
  'g/overbaddis': void

  // Storyteller games and parties
  /** Without `game` if the player isn't in the room. */
  'g/ostravelstatus': Sent<StorytellerStatus> | { readonly game?: undefined }
  'g/getroleinfo': ScriptConfig
  'g/ostravelrolerandom': RoleBoardReply
  'z/changeostravelroomrole': void
  'g/ostravelspublic': void
  'g/Ostravelchangehost': void
  'g/Ostravellaunchvote': void
  'g/Ostraveldnswitch': void
  'g/Ostravelsetdie': void
  'g/Ostravelsetstopvote': void
  'g/Ostravelsetspeak': void
  'g/Ostravelover': void
  'g/Ostravelgetspycontent': SpyContentReply
  'z/Showbulletin': BulletinReply
  'z/bulletin': void

  // Card games
  'g/produce': void
  'g/question': void

  // Test rooms
  'g/closegame': void
  'g/closestage': void
  'g/addrobot': void
  'g/getrole': void
  'z/Settimetype': void

  // Finished games
  'u/Tolvanerecord': GameLogReply
  'u/Tolvaneresinfo': Sent<TeamVoteReplay>
  'u/gameresinfo': Sent<StorytellerReplay>

  // Requests that no page uses yet
  'Sys/Onclicklogin': void
  'sys/tencentsig': void
  'g/closegame2': void
}

/** All requests to the messaging server, with the `data` of their replies. */
export interface ImReplies {
  'api/v1/auth/authAppleLogin': SignIn

  // Private conversations
  'api/v1/talk/list': readonly TalkItem[]
  'api/v1/talk/records': TalkRecords
  'api/v1/talk/create': TalkItem
  'api/v1/talk/delete': void
  'api/v1/talk/unread/clear': void
  'api/v1/talk/message/text': void
  'api/v1/talk/message/images': void
  'api/v1/talk/message/invite': void
  'api/v1/talk/message/gift': void
  'api/v1/talk/message/deleteAll': void
  'api/v1/contact/friendList': readonly Friend[]
  'api/v1/group/detail': GroupDetail

  // Team-vote games
  'api/v1/game/status': Sent<TeamVoteStatus>
  'api/v1/game/lansStatus': Sent<TeamVoteStatus>
  'api/v1/game/statusByCharacters': Sent<TeamVoteStatus>
  'api/v1/game/statusByOfflineMeeting': Sent<TeamVoteStatus>
  'api/v1/game/msg': Sent<MessageReply>
  'api/v1/game/overdata': Sent<GameOverRes>

  // Storyteller games and parties
  'api/v1/ostravelgame/status': Sent<StorytellerStatus>
  'api/v1/ostravelgame/disstatus': Sent<StorytellerStatus>
  'api/v1/ostravelgame/msg': Sent<MessageReply>
  'api/v1/ostravelgame/overdata': Sent<GameOverRes>
  'api/v1/ostravelgame/autooverdata': Sent<GameOverRes>
  'api/v1/ostravelgame/votedata': Sent<readonly StorytellerVoteRound[]>
  'api/v1/talk/gameList': Sent<readonly TalkItem[]>
  'api/v1/records/gameRecords': Pick<TalkRecords, 'rows'>
  'api/v1/talk/message/gameText': void
  'api/v1/talk/game/unread/clear': void

  // Card games
  'api/v1/morvantigame/status': Sent<CardGameStatus>
  'api/v1/morvantigame/overdata': Sent<GameOverRes>
}
