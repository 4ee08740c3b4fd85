/*
 * Serves the contest ranking with its packs, the first top-up, the sign-in bonuses and the reward
 * for sharing. Loading it puts two packs on sale, whose `give` callbacks hand out the gifts. The
 * import of `loginNotices` binds no name and serves only for its effects at load, so it isn't a
 * leftover. Progress is kept by the imported modules; the only balance changed directly here is
 * that of the sharing reward.
 */
import { ranking } from '../events/contest'
import { claimDay } from '../events/firstTopUp'
import { giveGifts } from '../gifts'
import '../events/loginNotices'
import { addItemForSale } from '../money/items'
import { bonusesFor, claimBonus, recordVisit, packsFor } from '../events/pass'
import { countAction, markRewardTaken, today } from '../progress'
import type { Routes } from '../world'

/** Packs with gifts for the card game. These gifts change a player's chance of being shot. */
const contestPacks = [
  addItemForSale({
    itemId: 901,
    productId: 'contest.19',
    name: '助威礼包',
    price: 19,
    give: (player) => giveGifts(player, { 飞吻: 10, 迟早要完: 10 }),
  }),
  addItemForSale({
    itemId: 902,
    productId: 'contest.49',
    name: '王者礼包',
    price: 49,
    give: (player) => giveGifts(player, { 飞吻: 30, 迟早要完: 30, 干杯: 10 }),
  }),
]

/**
 * Winners and prizes are paired by index, so each name needs a prize at the same position;
 * otherwise its message would say `undefined`.
 */
const winners = ['晚风酿酒', '不周山', '小鹿快跑', '南枝']
const prizes = ['花海城堡X1', '钻石X100', '心愿X1', '烟花X1']

export const offers: Routes = {
  'mall/morvanti': ({ params, player }) => {
    const rows = ranking(params.type !== '2')
    // Searches the full ranking, so a player below the listed rows still gets the right place. An
    // absent player has -1, shown as `999+`; `rows[-1]` is undefined, which makes the score 0.
    const place = rows.findIndex((row) => row.player === player)
    return {
      userList: rows.slice(0, Number(params.pageNum) || 8).map((row) => ({
        portrait: row.player.record.userBase.cdnPortraitUrl,
        nick_name: row.player.record.userBase.nickName,
        score: row.score,
      })),
      itemList: {
        item: contestPacks.map(({ itemId, productId, name, price }) => ({
          itemId,
          productId,
          name,
          priceStr: `${price}元`,
        })),
      },
      curUserRank: place < 0 ? '999+' : place + 1,
      curUserScore: rows[place]?.score ?? 0,
    }
  },
  'mall/firstchargereceive': ({ params, player }) => claimDay(player, Number(params.id)),
  'u/signbonuslist': ({ player }) => {
    // Comes before `bonusesFor`, so that the reply can already take this visit into account.
    recordVisit(player)
    return {
      ...bonusesFor(player),
      winList: winners.map((name, index) => `恭喜 ${name} 获得 ${prizes[index]}`),
    }
  },
  'u/signwarorder': ({ params, player }) => claimBonus(player, Number(params.bonus_id)),
  'mall/warorderlist': ({ player }) => ({ itemList: { item: packsFor(player) } }),
  'u/sharebonus': ({ player }) => {
    countAction(player, 'share')
    // The count above rises with each share, but the coins depend on `markRewardTaken`. Its key
    // contains `today()`, so a new day brings a new key.
    if (markRewardTaken(player, `${today()} share`)) player.record.userAsset.coinNum += 50
  },
}
