import type { Flag } from './reply'

export interface TaskItem {
  readonly task_id: number
  readonly task_name: string
  readonly task_desc: string
  readonly reward_diamonds: number
  readonly reward_charm: number
  readonly task_complete_status: Flag
  readonly task_receive_reward: Flag
  /** Name of the place where the task is done. */
  readonly task_router: string
}

export interface TaskListReply {
  readonly taskList: readonly TaskItem[]
}
