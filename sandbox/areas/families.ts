/*
 * Turns family requests into calls on the club functions of `../families`, which hold the state;
 * nothing is stored here. A handler typically resolves the club, checks the request, and only then
 * charges or changes anything. Refusals are thrown, so a check protects only the steps that come
 * after it. Longer lists go through `page`, and applicants reach `examine` by the ids that the
 * list of waiting applications hands out.
 */
import type { FamilyRankReply } from '../../src/records'
import {
  admit,
  apply,
  clubById,
  clubOf,
  clubs,
  dismiss,
  familyFor,
  createClubWithApplicants,
  isManager,
  listItem,
  clubManagedBy,
  memberItem,
  membersOf,
  ranking,
  refuel,
  checkIn,
} from '../families'
import { otherPlayer } from '../people'
import { uploadedPicture } from '../storage'
import { charge } from '../wallet'
import { type Call, Refusal, type Routes } from '../world'

const pageLength = 20
const price = 1999
const packPrice = 500

/**
 * Pages count from 1. A missing, zero, negative or non-numeric page falls back to 1. Page 3 starts
 * at index 40 and ends at 59, and a page past the end gives an empty list.
 */
const page = <Row>(rows: readonly Row[], { params }: Pick<Call, 'params'>) => {
  const from = pageLength * (Math.max(1, Number(params.page) || 1) - 1)
  return rows.slice(from, from + pageLength)
}

function create({ params, player }: Call): void {
  const { family_name: name = '', family_desc: notice = '', family_image = '' } = params
  const picture = uploadedPicture(family_image)
  if (clubOf(player)) throw new Refusal(500, '你已经加入了家族')
  // The blank test trims the name, but the length test counts outer spaces, too. `length` counts
  // UTF-16 units, so one emoji can use up two or more of the 12.
  if (!name.trim() || name.length > 12) throw new Refusal(500, '家族名称不能为空')
  if (!picture) throw new Refusal(500, '家族头像不能为空')
  // The charge follows all the checks, so a refused request costs nothing. It precedes the
  // creation, so no club appears if `charge` throws.
  charge(player, 'family', price)
  createClubWithApplicants(player, name, notice.slice(0, 200), picture)
}

/** Accepts or rejects applicants to a family. Says if another manager has already decided. */
function examine({ params, player }: Call): void {
  // Empty pieces must go before `Number` would turn them into 0: `3,,5` becomes 3 and 5.
  const ids = (params.examine_ids ?? '').split(',').filter(Boolean).map(Number)
  if (!ids.length) throw new Refusal(500, '请选择申请')
  let late = 0
  for (const id of ids) {
    // The handler reads no family id, so it searches every club for the application. An id found
    // nowhere counts as already decided.
    const club = [...clubs.values()].find(({ applications }) => applications.has(id))
    if (!club) {
      late += 1
      continue
    }
    // The right is checked for each id, as the ids may belong to different clubs. A throw here or
    // in `admit` ends the loop, and the ids before it stay decided.
    if (!isManager(club, player)) throw new Refusal(500, '申请不存在')
    // If the family is full, `admit` throws, and the application stays.
    if (params.examine_status === '1') admit(club, club.applications.get(id)!.player)
    else club.applications.delete(id)
  }
  // By now the open applications have been handled; this error only reports the others. With three
  // ids of which one was gone, `late` is 1 and the message speaks of a part.
  if (late) throw new Refusal(500, late === ids.length ? '申请已被处理' : '部分申请已被处理')
}

function update({ params, player }: Call): void {
  const club = clubManagedBy(params.family_id, player)
  const { family_name: name = '', family_desc: notice = '', family_image = '' } = params
  if (!name.trim() || name.length > 12) throw new Refusal(500, '家族名称不能为空')
  // Without a new image the club keeps its picture. A given image has to be found by
  // `uploadedPicture`, or the update is refused.
  const picture = family_image ? uploadedPicture(family_image) : club.picture
  if (!picture) throw new Refusal(500, '图片不存在')
  // Replaces all six settings together, so a switch missing from the request is turned off: only
  // `1` turns it on. The elder level is kept within 1 to 4: `9` gives 4, and a missing or
  // non-numeric value gives 1.
  Object.assign(club, {
    name,
    notice: notice.slice(0, 200),
    picture,
    isOpen: params.is_examine === '1',
    invites: params.auto_invite === '1',
    elderLevel: Math.min(4, Math.max(1, Number(params.elder_limit_level) || 1)),
  })
}

function rank(call: Call): FamilyRankReply {
  const all = ranking(call.params.time_type === '3')
  const row = ({ club, total }: (typeof all)[number]) => ({
    family_image: club.picture,
    family_name: club.name,
    total_activation_count: total,
  })
  // Searches the full ranking rather than the page, so a family at index 24 gets rank 25 even
  // while page 1 is shown. If the family isn't ranked, the index is -1, and spreading `false` adds
  // neither field.
  const own = all.findIndex(({ club }) => club.id === Number(call.params.family_id))
  return {
    rankList: page(all, call).map(row),
    ...(own >= 0 && { curFamilyData: row(all[own]), curFamilyRank: own + 1 }),
  }
}

export const familyCalls: Routes = {
  'family/familylist': (call) => {
    // The filter runs before paging, so page numbers refer to the matching families only.
    const found = [...clubs.values()].filter(({ name }) => name.includes(call.params.keyword ?? ''))
    return { familyList: page(found, call).map((club) => listItem(club, call.player)) }
  },
  'family/familyinfo': ({ params, player }) => ({
    familyInfo: familyFor(clubById(params.family_id), player),
  }),
  'family/memberlist': (call) => {
    const club = clubById(call.params.family_id)
    return { memberList: page(membersOf(club), call).map((one) => memberItem(club, one)) }
  },
  'family/waitexamine': (call) => {
    const club = clubManagedBy(call.params.family_id, call.player)
    return {
      applyList: page([...club.applications.values()], call).map(({ id, player }) => {
        // `memberItem` serves here just for the display fields. `examine_id` is the value that
        // `examine` expects back in `examine_ids`.
        const { nick_name, portrait, sex, exp_level_num } = memberItem(club, player)
        return { examine_id: id, nick_name, portrait, sex, exp_level_num }
      }),
    }
  },
  'family/join': ({ params, player }) => apply(clubById(params.family_id), player),
  'family/create': create,
  'family/examine': examine,
  'family/detachment': ({ params, player }) => {
    const member = otherPlayer(params.user_ids)
    // Members may leave by themselves; only managers may remove others.
    dismiss(
      member === player ? clubById(params.family_id) : clubManagedBy(params.family_id, player),
      member,
    )
  },
  'family/commission': ({ params, player }) => {
    const club = clubManagedBy(params.family_id, player)
    const member = otherPlayer(params.yUId)
    // These two checks keep `vices` limited to members other than the leader.
    if (!club.members.has(member)) throw new Refusal(500, '他不是家族成员')
    if (member === club.leader) throw new Refusal(500, '族长不需要任命')
    club.vices.add(member)
  },
  'family/signin': ({ params, player }) => checkIn(clubById(params.family_id), player),
  'family/refuel': ({ params, player }) => {
    const club = clubById(params.family_id)
    const packs = Number(params.count)
    if (!club.members.has(player)) throw new Refusal(500, '你不是家族成员')
    // A missing or non-numeric count becomes NaN, which isn't in the list, so it is refused before
    // the price is calculated. Ten packs cost 5000.
    if (![1, 10, 100].includes(packs)) throw new Refusal(500, '加油包数量不正确')
    charge(player, `refuel ${club.id} ${packs}`, packs * packPrice)
    refuel(club, player, packs)
  },
  'family/update': update,
  'family/ranklist': rank,
}
