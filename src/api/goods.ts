/*
 * Sends the calls for the shop and the player's bag, with `request` for lists and `requestChange`
 * for buying and equipping.
 */
import { requestChange, request } from '@/server/request'
import { type Own, own, signed } from './call'

export const goods = {
  getGoodsType: () => request('mall/typelist', signed()),
  getGoodsList: (p: Own = {}) => request('mall/shoplist', own(signed(p))),
  buyGoods: (p: Own<'goods_id' | 'time_type', 'goods_count' | 'requestId'>) => {
    // Writes into the caller's object. Only a missing count becomes 1: a given 0 is sent as 0.
    p.goods_count ??= 1
    return requestChange('mall/buy', own(signed(p)))
  },
  bagList: (p: Own = {}) => request('u/userbag', own(signed(p))),
  useGoods: (p: Own<'goods_id' | 'type'>) => requestChange('u/userbagequip', own(signed(p))),
}
