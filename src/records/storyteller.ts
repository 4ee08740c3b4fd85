/** Ids of the roles in storyteller games. */
export const StoryRole = {
  demon: 1,
  baron: 2,
  poisoner: 3,
  heiress: 4,
  spy: 5,
  drunk: 6,
  butler: 7,
  hermit: 8,
  saint: 9,
  washerwoman: 10,
  librarian: 11,
  investigator: 12,
  cook: 13,
  empath: 14,
  diviner: 15,
  mourner: 16,
  monk: 17,
  crowKeeper: 18,
  maiden: 19,
  killer: 20,
  soldier: 21,
  mayor: 22,
} as const

/** A role in the script of the storyteller games, as configured on the server. */
export interface ScriptRole {
  readonly roleId: number | string
  /** "4" or "16" = townsfolk, "5" or "15" = outsider, "6" or "14" = minion, "7" or "13" = demon. */
  readonly roleTypeId: string
  readonly name: string
  readonly skill: string
  readonly bgUrl: string
  /** Position in the order of actions in the first night; "" or "0" = no action. */
  readonly actionOrder1?: number | string
  /** Position in the order of actions in later nights; "" or "0" = no action. */
  readonly actionOrder2?: number | string
}

export interface ScriptConfig {
  readonly tableConfig: {
    readonly tag?: string
    readonly winText: string
    readonly campConfigText: string
    readonly gameProcess: string
    readonly qaData: { readonly question: readonly string[]; readonly answer: readonly string[] }
  }
  readonly tableRoleConfig: readonly ScriptRole[]
}

export const StorytellerPhase = {
  waiting: 1000,
  roleBoard: 3000,
  roleDeal: 4000,
  discussion: 7000,
  vote: 12000,
  night: 14000,
  over: 15000,
} as const

/** Phases of games without a human storyteller. Other storyteller games use `StorytellerPhase`. */
export const AutoStorytellerPhase = {
  waiting: 1000,
  roleBoard: 3000,
  roleDeal: 4000,
  firstPoison: 5000,
  firstInformation: 6000,
  firstMagicBook: 6100,
  dawn: 7000,
  speeches: 8000,
  /** Players can nominate after the first fifth of this phase. */
  freeTalk: 9000,
  lastTalk: 9100,
  nominatorSpeaks: 10500,
  nomineeSpeaks: 11000,
  vote: 12000,
  onTheBlock: 12100,
  execution: 13000,
  nightActions: 14000,
  nightInformation: 14200,
  over: 15000,
} as const

/** Ids of the roles that the server has drawn at random for the next game. */
export interface RoleBoardReply {
  readonly roleConfig: readonly number[]
}

export interface BulletinReply {
  readonly bulletin: string
}

export interface SpyContentReply {
  readonly strContent: string
}
