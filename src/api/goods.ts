import type { BagReply, GoodsListReply, GoodsTypesReply } from '@/records'
import { payingPatience, request } from '@/server/request'
import { type Own, own, signed } from './call'

export const goods = {
  getGoodsType: () => request<GoodsTypesReply>('mall/typelist', signed()),
  getGoodsList: (p: Own = {}) => request<GoodsListReply>('mall/shoplist', own(signed(p))),
  buyGoods: (p: Own<'goods_id' | 'time_type', 'goods_count'>) => {
    p.goods_count ??= 1
    return request('mall/buy', own(signed(p)), 'GET', payingPatience)
  },
  bagList: (p: Own = {}) => request<BagReply>('u/userbag', own(signed(p))),
  useGoods: (p: Own<'goods_id' | 'type'>) => request('u/userbagequip', own(signed(p))),
}
