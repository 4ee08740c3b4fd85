/*
 * Builds the lists of pages and tabs that `main.ts` registers at startup. `table` holds the title
 * and options of each route, and `files` maps file paths to functions that load the page's code.
 * `pages` joins the two by path, so the assignments to `files` further down must run before
 * `pages` is built. A new page needs a row in `table` whose key, with `./` before it and `.vue`
 * after it, is a key of `files`.
 */
import { type Component, h } from 'vue'
import { navigateBack, type PageSpec, type TabSpec, type TitleButton } from '@/kit'
import home from './pages/tabbar/index/index.vue'

/**
 * What a row of the table may set: `pages` fills in the other three fields itself, from the row's
 * key, the loader and the title.
 */
type Options = Omit<PageSpec, 'path' | 'load' | 'title'>

/**
 * These constants are small objects with one flag each, so that a row can list the flags it needs
 * and `pages` can merge them into one object.
 */
const ownHeader = { ownHeader: true }
const fixed = { fixed: true }
const noBounce = { noBounce: true }
/**
 * Pass all buttons of a page in one call, as the row of the family's detail page does: the options
 * are merged by key, so a second `buttons(...)` in the same row would replace the first list.
 */
const buttons = (...list: TitleButton[]): Options => ({ buttons: list })
const night = { night: true }
const secretQuery = { secretQuery: true }
const darkTop = { darkTop: true }
const nightBar = { ...night, barColor: '#1b1230' }
/**
 * The four flags shared by the game rooms, as one option. A row can still add others after it.
 */
const room = { ...ownHeader, ...fixed, ...noBounce, ...night }

/** All pages by route. Each has the text for the title bar, then options. */
const table: Record<string, [title?: string, ...options: Options[]]> = {
  'pages/tabbar/index/index': ['', ownHeader, noBounce, night],
  'pages/tabbar/leisure/index': ['', ownHeader, noBounce, night],
  'pages/tabbar/chat/chat': ['消息列表', noBounce, buttons({ icon: 'ellipsis', label: '更多' })],
  'pages/tabbar/my/my': ['', ownHeader, noBounce],
  // Pages are preloaded in this order. Rooms come early: the player may tap one at once.
  'pages/affair/game/game': ['', room],
  'pages/affair/gameB/gameB': ['', room],
  'pages/affair/gameC/gameC': ['', room],
  'pages/affair/gameD/gameD': ['', room],
  'pages/affair/gameE/gameE': ['', room],
  'pages/affair/gameF/gameF': ['', room],
  'pages/affair/gameG/gameG': ['', room],
  'pages/affair/gameH/gameH': ['', room],
  'pages/affair/gameX/gameX': ['', room],
  'pages/init/index': ['', ownHeader],
  'pages/commonly/userInfo/userInfo': ['个人资料', noBounce],
  'pages/commonly/medal/medal': ['勋章', fixed, noBounce],
  'pages/commonly/contactus/contactus': ['联系我们', noBounce],
  'pages/commonly/set/set': ['设置', fixed, noBounce],
  'pages/commonly/realname/realname': ['实名认证', noBounce],
  'pages/commonly/teenagersMode/teenagersMode': ['青少年模式', noBounce],
  'pages/commonly/privacyPolicy/privacyPolicy': ['隐私政策', noBounce],
  'pages/commonly/setPW/setPW': ['设置密码', noBounce],
  'pages/commonly/confirmPW/confirmPW': ['确认密码', noBounce],
  'pages/commonly/openTeenM/openTeenM': ['个人中心', noBounce],
  'pages/commonly/closeTeenM/closeTeenM': ['输入密码', noBounce],
  'pages/commonly/reset/reset': ['修改密码', noBounce],
  'pages/commonly/agreement/agreement': ['注册协议', noBounce],
  'pages/commonly/editUser/editUser': ['昵称', noBounce, buttons({ text: '确定' })],
  'pages/commonly/focusOn/focusOn': ['', noBounce, buttons({ icon: 'search', label: '搜索' })],
  'pages/commonly/othersPage/othersPage': ['', ownHeader, noBounce, darkTop],
  'components/wuwang/index': [''],
  'pages/family/index/index': ['家族'],
  'pages/family/detail/detail': [
    'Tolvane家族',
    noBounce,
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
  'pages/goods/index/index': ['', ownHeader, darkTop],
  'pages/goods/bag/bag': ['', ownHeader, darkTop],
  'pages/commonly/honorCheckIn/honorCheckIn': ['荣耀签到', noBounce, { barColor: '#3b2a6b' }],
  'pages/activity/newYear/newYear': ['', ownHeader, fixed, noBounce, darkTop],
  'pages/activity/clearBright/clearBright': ['', ownHeader, fixed, noBounce, darkTop],
  'pages/activity/happyDragonBoatFestival/index': ['', ownHeader, fixed, noBounce, darkTop],
  'pages/activity/check/check': ['账单', noBounce],
  'pages/activity/exchangeYellowDiamond/exchangeYellowDiamond': ['兑换', noBounce],
  'pages/activity/withdraw/withdraw': ['提现', noBounce],
  'pages/activity/certificateOfWithdrawal/certificateOfWithdrawal': ['提现认证', noBounce],
  'pages/activity/withdrawalAgreement/withdrawalAgreement': ['提现协议', noBounce],
  'pages/activity/activityWeb/activityWeb': ['', secretQuery],
  'pages/users/login/index': ['登录', ownHeader, noBounce, darkTop],
  'pages/users/login/perfectInfo': ['完善资料', ownHeader, noBounce],
  'pages/users/login/getPhone': ['获取手机号', ownHeader, noBounce, secretQuery],
  'pages/users/login/authCode': ['验证码', ownHeader, noBounce, secretQuery],
  'pages/users/login/authLogin': ['', ownHeader, noBounce],
  'pages/users/tailorImage/tailorImg': ['', ownHeader, noBounce, darkTop],
  'pages/affair/guide/index': ['攻略', noBounce],
  'pages/affair/recharge/recharge': ['充值', noBounce],
  'pages/affair/invitationAppFriend/invitationAppFriend': ['邀请APP内好友', noBounce],
  'pages/affair/rechargeSuccess/rechargeSuccess': ['', ownHeader, noBounce],
  'pages/affair/rechargeFail/rechargeFail': ['', ownHeader, noBounce],
  'pages/affair/rechargeWait/rechargeWait': ['', ownHeader, noBounce],
  'pages/affair/Strategy/Strategy': ['攻略', fixed, noBounce],
  'pages/affair/StrategyC/Strategy': ['教程', fixed, noBounce],
  'pages/affair/webView/webView': ['赏金赛', noBounce],
  'pages/affair/game/gameTutorial': ['', room],
  'pages/affair/invitation/invitation': ['邀请有奖', noBounce],
  'pages/affair/chatDetail/chatDetail': [
    '消息详情',
    noBounce,
    secretQuery,
    buttons({ text: '举报' }),
  ],
  'pages/affair/contacts/contacts': ['联系人', noBounce],
  'pages/affair/contactsAdd/contactsAdd': ['添加好友', noBounce],
  'pages/affair/winningRate/winningRate': ['胜率', noBounce],
  'pages/affair/replayMessage/replayMessage': ['复盘信息', noBounce, nightBar],
  'pages/affair/OstravelreplayMessage/OstravelreplayMessage': ['复盘信息', noBounce, nightBar],
  'pages/affair/task/task': ['', ownHeader, noBounce],
  'pages/affair/ranking/ranking': ['', ownHeader, noBounce, darkTop],
  'pages/affair/combatAndCharm/combatAndCharm': ['', fixed, noBounce],
  'pages/affair/sharePage/sharePage': [''],
}

/**
 * Vite replaces this call at build time, so the patterns must be literal strings. Each value is a
 * function that imports its page when called, which keeps the page out of the main script. The
 * home tab is left out because it is imported above, and the `components` folders because they
 * hold parts of pages, not routes. The keys start with `./pages/` and end in `.vue`: the lookup in
 * `pages` depends on that form.
 */
const files = import.meta.glob<{ default: Component }>([
  './pages/**/*.vue',
  '!./pages/tabbar/index/**',
  '!./pages/**/components/**',
])

/** Returns the loader of a page that shows only a panel. Closing the panel also closes the page. */
const panelPage = (load: () => Promise<{ default: Component }>) => async () => {
  // The panel's code is fetched when the route is loaded, not when this module runs.
  const { default: panel } = await load()
  // Going back removes the page from view together with its panel; `void` marks that nothing waits
  // for the result.
  const close = () => void navigateBack()
  // `show` is fixed to true because the page has nothing else to display. Vue calls `onChongshi`
  // and `onRealname_sus` when the panel emits `chongshi` and `realname_sus`; either event leaves
  // the page.
  return { default: () => h(panel, { show: true, onChongshi: close, onRealname_sus: close }) }
}
// The glob covers only `./pages`, so the two routes under `components/` need entries by hand. The
// key follows the route, while the import names the real file, which lies in another folder.
files['./components/wuwang/index.vue'] = panelPage(() => import('./components/network/Wuwang.vue'))
files['./components/realName/realName.vue'] = panelPage(
  () => import('./components/restrictions/realName.vue'),
)

/** The home tab is nearly always open below other pages: its code is part of the main script. */
files['./pages/tabbar/index/index.vue'] = async () => ({ default: home })

/**
 * `Object.entries` keeps the order in which the rows are written, and preloading relies on that
 * order: moving a row in the table changes when its page is loaded.
 */
export const pages: readonly PageSpec[] = Object.entries(table).map(
  ([path, [title, ...options]]) => {
    // The route `pages/init/index`, for example, finds its loader under `./pages/init/index.vue`.
    const load = files[`./${path}.vue`]
    // Options are merged from left to right, so a later one wins if two set the same field. The
    // row of `replayMessage` has `noBounce` and `nightBar` and gets `noBounce: true`, `night:
    // true` and `barColor: '#1b1230'`.
    return { path, title, load, ...Object.assign({}, ...options) }
  },
)

/**
 * One icon name stands for two pictures, which must both exist: `chat` gives
 * `/static/tabbar/chat.png` and, for the selected tab, `/static/tabbar/chat_set.png`.
 */
const tab = (path: string, text: string, icon: string): TabSpec => ({
  path,
  text,
  icon: `/static/tabbar/${icon}.png`,
  selectedIcon: `/static/tabbar/${icon}_set.png`,
})

/**
 * Each path here also has a row in `table`, which supplies the loader and the options of the tab's
 * page.
 */
export const tabs: readonly TabSpec[] = [
  tab('pages/tabbar/index/index', '游戏', 'index'),
  tab('pages/tabbar/leisure/index', '休闲', 'leisure'),
  tab('pages/tabbar/chat/chat', '私聊', 'chat'),
  tab('pages/tabbar/my/my', '我的', 'my'),
]
