import { type Component, h } from 'vue'
import { navigateBack, type PageSpec, type TabSpec, type TitleButton } from '@/kit'
import home from './pages/tabbar/index/index.vue'

type Options = Omit<PageSpec, 'path' | 'load' | 'title'>

const own = { ownHeader: true }
const fixed = { fixed: true }
const still = { noBounce: true }
const buttons = (...list: TitleButton[]): Options => ({ buttons: list })
const night = { night: true }
const secretQuery = { secretQuery: true }
const darkTop = { darkTop: true }
const nightBar = { ...night, barColor: '#1b1230' }
const room = { ...own, ...fixed, ...still, ...night }

/** Every page by its route: title of the title bar, then the window's options. */
const table: Record<string, [title?: string, ...options: Options[]]> = {
  'pages/tabbar/index/index': ['', own, still, night],
  'pages/tabbar/leisure/index': ['', own, still, night],
  'pages/tabbar/chat/chat': ['消息列表', still, buttons({ icon: 'ellipsis', label: '更多' })],
  'pages/tabbar/my/my': ['', own, still],
  // Pages are fetched in this order: somebody may tap on a room at once.
  'pages/affair/game/game': ['', room],
  'pages/affair/gameB/gameB': ['', room],
  'pages/affair/gameC/gameC': ['', room],
  'pages/affair/gameD/gameD': ['', room],
  'pages/affair/gameE/gameE': ['', room],
  'pages/affair/gameF/gameF': ['', room],
  'pages/affair/gameG/gameG': ['', room],
  'pages/affair/gameH/gameH': ['', room],
  'pages/affair/gameX/gameX': ['', room],
  'pages/init/index': ['', own],
  'pages/commonly/userInfo/userInfo': ['个人资料', still],
  'pages/commonly/medal/medal': ['勋章', fixed, still],
  'pages/commonly/contactus/contactus': ['联系我们', still],
  'pages/commonly/set/set': ['设置', fixed, still],
  'pages/commonly/realname/realname': ['实名认证', still],
  'pages/commonly/teenagersMode/teenagersMode': ['青少年模式', still],
  'pages/commonly/privacyPolicy/privacyPolicy': ['隐私政策', still],
  'pages/commonly/setPW/setPW': ['设置密码', still],
  'pages/commonly/confirmPW/confirmPW': ['确认密码', still],
  'pages/commonly/openTeenM/openTeenM': ['个人中心', still],
  'pages/commonly/closeTeenM/closeTeenM': ['输入密码', still],
  'pages/commonly/reset/reset': ['修改密码', still],
  'pages/commonly/agreement/agreement': ['注册协议', still],
  'pages/commonly/editUser/editUser': ['昵称', still, buttons({ text: '确定' })],
  'pages/commonly/focusOn/focusOn': ['', still, buttons({ icon: 'search', label: '搜索' })],
  'pages/commonly/othersPage/othersPage': ['', own, still, darkTop],
  'components/wuwang/index': [''],
  'pages/family/index/index': ['家族'],
  'pages/family/detail/detail': [
    'Tolvane家族',
    still,
    buttons({ icon: 'ellipsis', label: '更多' }, { icon: 'bar-chart-o', label: '家族排行榜' }),
  ],
  'pages/family/paihangbang/paihangbang': ['家族排行榜', { barColor: '#6a4bd8' }],
  'pages/family/sousuo/sousuo': ['家族'],
  'pages/family/bianji/bianji': ['编辑家族资料'],
  'pages/commonly/zhuxiao/index/index': ['注销账号'],
  'pages/commonly/zhuxiao/yanzheng/yanzheng': ['注销账号'],
  'pages/commonly/zhuxiao/tixing/tixing': ['注销账号'],
  'pages/family/shenhe/shenhe': ['Tolvane家族'],
  'pages/commonly/minors/minors': ['未成年人保护计划'],
  'components/realName/realName': [''],
  'pages/goods/index/index': ['', own, darkTop],
  'pages/goods/bag/bag': ['', own, darkTop],
  'pages/commonly/honorCheckIn/honorCheckIn': ['荣耀签到', still, { barColor: '#3b2a6b' }],
  'pages/activity/newYear/newYear': ['', own, fixed, still, darkTop],
  'pages/activity/clearBright/clearBright': ['', own, fixed, still, darkTop],
  'pages/activity/happyDragonBoatFestival/index': ['', own, fixed, still, darkTop],
  'pages/activity/check/check': ['账单', still],
  'pages/activity/exchangeYellowDiamond/exchangeYellowDiamond': ['兑换', still],
  'pages/activity/withdraw/withdraw': ['提现', still],
  'pages/activity/certificateOfWithdrawal/certificateOfWithdrawal': ['提现认证', still],
  'pages/activity/withdrawalAgreement/withdrawalAgreement': ['提现协议', still],
  'pages/activity/activityWeb/activityWeb': ['', secretQuery],
  'pages/users/login/index': ['登录', own, still, darkTop],
  'pages/users/login/perfectInfo': ['完善资料', own, still],
  'pages/users/login/getPhone': ['获取手机号', own, still, secretQuery],
  'pages/users/login/authCode': ['验证码', own, still, secretQuery],
  'pages/users/login/authLogin': ['', own, still],
  'pages/users/tailorImage/tailorImg': ['', own, still, darkTop],
  'pages/affair/guide/index': ['攻略', still],
  'pages/affair/recharge/recharge': ['充值', still],
  'pages/affair/invitationAppFriend/invitationAppFriend': ['邀请APP内好友', still],
  'pages/affair/rechargeSuccess/rechargeSuccess': ['', own, still],
  'pages/affair/rechargeFail/rechargeFail': ['', own, still],
  'pages/affair/rechargeWait/rechargeWait': ['', own, still],
  'pages/affair/Strategy/Strategy': ['攻略', fixed, still],
  'pages/affair/StrategyC/Strategy': ['教程', fixed, still],
  'pages/affair/webView/webView': ['赏金赛', still],
  'pages/affair/game/gameTutorial': ['', room],
  'pages/affair/invitation/invitation': ['邀请有奖', still],
  'pages/affair/chatDetail/chatDetail': ['消息详情', still, secretQuery, buttons({ text: '举报' })],
  'pages/affair/contacts/contacts': ['联系人', still],
  'pages/affair/contactsAdd/contactsAdd': ['添加好友', still],
  'pages/affair/winningRate/winningRate': ['胜率', still],
  'pages/affair/replayMessage/replayMessage': ['复盘信息', still, nightBar],
  'pages/affair/OstravelreplayMessage/OstravelreplayMessage': ['复盘信息', still, nightBar],
  'pages/affair/task/task': ['', own, still],
  'pages/affair/ranking/ranking': ['', own, still, darkTop],
  'pages/affair/combatAndCharm/combatAndCharm': ['', fixed, still],
  'pages/affair/sharePage/sharePage': [''],
}

const files = import.meta.glob<{ default: Component }>([
  './pages/**/*.vue',
  '!./pages/tabbar/index/**',
  '!./pages/**/components/**',
])

/** A panel that is a page as well shows at once, and the page closes with it. */
const panelPage = (load: () => Promise<{ default: Component }>) => async () => {
  const { default: panel } = await load()
  const close = () => void navigateBack()
  return { default: () => h(panel, { show: true, onChongshi: close, onRealname_sus: close }) }
}
files['./components/wuwang/index.vue'] = panelPage(() => import('./components/network/Wuwang.vue'))
files['./components/realName/realName.vue'] = panelPage(
  () => import('./components/restrictions/realName.vue'),
)

/** The home tab lies below every other page, so it comes with the app itself. */
files['./pages/tabbar/index/index.vue'] = async () => ({ default: home })

export const pages: readonly PageSpec[] = Object.entries(table).map(
  ([path, [title, ...options]]) => {
    const load = files[`./${path}.vue`]
    return { path, title, load, ...Object.assign({}, ...options) }
  },
)

const tab = (path: string, text: string, icon: string): TabSpec => ({
  path,
  text,
  icon: `/static/tabbar/${icon}.png`,
  selectedIcon: `/static/tabbar/${icon}_set.png`,
})

export const tabs: readonly TabSpec[] = [
  tab('pages/tabbar/index/index', '游戏', 'index'),
  tab('pages/tabbar/leisure/index', '休闲', 'leisure'),
  tab('pages/tabbar/chat/chat', '私聊', 'chat'),
  tab('pages/tabbar/my/my', '我的', 'my'),
]
