import type { ApiReply } from './reply'

/** A role of the storyteller script that the server configures. */
export interface ScriptRole {
  readonly roleId: number | string
  /** "4" townsfolk, "5" outsider, "6" minion, "7" demon */
  readonly roleTypeId: string
  readonly name: string
  readonly skill: string
  readonly bgUrl: string
  /** Place in the first night's order; empty or "0" = none. */
  readonly actionOrder1?: number | string
  /** The same for the later nights. */
  readonly actionOrder2?: number | string
}

export interface ScriptConfig extends ApiReply {
  readonly tableConfig?: {
    readonly winText: string
    readonly campConfigText: string
    readonly gameProcess: string
    readonly qaData: { readonly question: readonly string[]; readonly answer: readonly string[] }
  }
  readonly tableRoleConfig?: readonly ScriptRole[]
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
