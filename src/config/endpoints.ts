import { $config } from './hosts'

const api = (path: string) => `${$config.host}/${path}`

/** Full addresses for the pages that call the HTTP client themselves. */
export const EndpointTable = {
  Fetchinvatecode: api('sys/fetchinvatecode'),
  Taskdailylist: api('task/taskdailylist'),
  Taskgrowuplist: api('task/taskgrowuplist'),
  Taskreceivereward: api('task/taskreceivereward'),
  Taskactivityboxlist: api('task/taskactivityboxlist'),
  Taskreceiveactivitybox: api('task/taskreceiveactivitybox'),
  Pay: api('pay/new'),
  PayReport: api('pay/apple/verify'),
  PayErrorReport: api('pay/apple/abnormal'),
  Userlistaction: api('u/userlistaction'),
  Renewpic: api('s/renewpic'),
  Update: api('u/update'),
  IMDeleteAll: `${$config.imHost}/api/v1/talk/message/deleteAll`,
  TolvaneRecord: api('u/Tolvanerecord'),
  Gameresinfo: api('u/gameresinfo'),
  Tolvaneresinfo: api('u/Tolvaneresinfo'),
  Donaterecord: api('fl/donaterecord'),
  Gradelist: api('u/gradelist'),
  Flaction: api('fl/flaction'),
} as const
