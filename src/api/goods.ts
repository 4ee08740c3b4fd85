import { request } from '@/server/request'
import { type Fields, signed } from './call'

export const goods = {
  getGoodsType: () => request('mall/typelist', signed()),
  getGoodsList: (p: Fields<'uId'>) => request('mall/shoplist', signed(p)),
  buyGoods: (p: Fields<'uId' | 'goods_id' | 'time_type' | 'goods_count'>) => {
    p.goods_count ??= 1
    return request('mall/buy', signed(p))
  },
  bagList: (p: Fields<'uId'>) => request('u/userbag', signed(p)),
  useGoods: (p: Fields<'uId' | 'goods_id' | 'type'>) => request('u/userbagequip', signed(p)),
}
