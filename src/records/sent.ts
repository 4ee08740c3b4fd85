/**
 * Fields of room replies that are numbers, but that some servers send as texts. Phases are always
 * numbers. Ids aren't in the list: they stay as they are.
 */
const numberNames = [
  // people
  ...['isSelf', 'isEmpty', 'isHost', 'hasFollow', 'hasFollowed', 'equipAvatarFrameIsSvga'],
  ...['seqId', 'selfRole', 'showRole', 'isReady', 'isOffline', 'isDie', 'userDieRound'],
  ...['isGoddess', 'isCaptain', 'isMember', 'isSwordHolder', 'overSpeech', 'badOverSpeech'],
  ...['canVote', 'canSpeak', 'canKill', 'initiateNomination', 'isNominated', 'fAttackTTL'],
  ...['launchAttackSeqId', 'launchAttackRoleId', 'acceptAttackSeqId', 'acceptAttackRoleId'],
  ...['launchPreAttackFlag', 'attackCoin'],
  // the room
  ...['type', 'isStarted', 'isFull', 'max', 'lockSeats', 'can_use', 'now_use'],
  ...['bolKickOut', 'bolActiveKickOut', 'bolSpectator', 'parcelStatus', 'haveMatchRoom'],
  // the game and its phase
  ...['round', 'bolExtraTime', 'bolAddTimeEnable', 'bolFAttack', 'bolForceTeamRound'],
  ...['bolProtectRound', 'isSuccess', 'failAgainstCount', 'swordCutSeqId', 'videoSeqId'],
  ...['teamResult', 'historyGoddessSeqList', 'curGoddessSeqId', 'showCheckSeqId'],
  ...['showRoleResult', 'killResult', 'killSeqId'],
  ...['currentSpeakerSeqId', 'currentSpeakerStartTime', 'currentSpeakerEndTime', 'launchSeqId'],
  ...['passiveSeqId', 'roundPkData', 'roundExecutionSeqId', 'roundNightDieSeqId'],
  // messages and votes
  ...['mType', 'isSvga', 'publicSeqId', 'voteTrue', 'voteFalse', 'beVoteSeqId'],
  ...['lanchSeqId', 'acceptSeqId', 'failSeqId', 'questionResult', 'giftCount'],
  ...['talk_type', 'seq_id', 'unread_num', 'notice_type'],
  // the result
  ...['gameResult', 'resType', 'bolSelfEvil', 'bolSelfBad', 'bolSelfRank'],
  ...['niceMvpSeqId', 'badMvpSeqId', 'goddesCheckList'],
] as const

type NumberName = (typeof numberNames)[number]

type OrText<Value> = Value extends number
  ? Value | `${Value}`
  : Value extends readonly (infer Item)[]
    ? readonly OrText<Item>[]
    : Value

/** Type of a reply before `received` converts it: the fields in `numberNames` may be texts. */
export type Sent<Value> = Value extends readonly (infer Item)[]
  ? readonly Sent<Item>[]
  : Value extends object
    ? {
        [Name in keyof Value]: Name extends NumberName ? OrText<Value[Name]> : Sent<Value[Name]>
      }
    : Value

const names: ReadonlySet<string> = new Set(numberNames)

const withNumbers = (value: unknown, isNumber: boolean): unknown => {
  if (typeof value === 'string') {
    const number = isNumber && value.trim() ? Number(value) : NaN
    return Number.isNaN(number) ? value : number
  }
  if (typeof value !== 'object' || value === null) return value
  const isList = Array.isArray(value)
  const old = value as Record<string, unknown>
  let copy: Record<string, unknown> | undefined
  for (const name of Object.keys(old)) {
    const part = withNumbers(old[name], isList ? isNumber : names.has(name))
    if (part === old[name]) continue
    copy ??= (isList ? [...value] : { ...old }) as Record<string, unknown>
    copy[name] = part
  }
  return copy ?? value
}

/**
 * Converts a reply or push of a room: texts in the fields of `numberNames` become numbers. Texts
 * that aren't numbers stay. Returns the same object if there is nothing to convert.
 */
export const received = <Value>(sent: Sent<Value>) => withNumbers(sent, false) as Value
