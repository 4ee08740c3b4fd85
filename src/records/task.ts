import type { Flag } from './reply'

export interface TaskItem {
  readonly task_id: number
  readonly task_name: string
  readonly task_desc: string
  readonly reward_diamonds: number
  readonly reward_charm: number
  readonly task_complete_status: Flag
  readonly task_receive_reward: Flag
  /** Page or action with which the player can do the task, e.g. "joinRoom". */
  readonly task_router: string
}

export interface TaskListReply {
  readonly taskList: readonly TaskItem[]
}
