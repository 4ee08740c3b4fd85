import { defineStore } from 'pinia'
import { shallowRef } from 'vue'
import { $API } from '@/api'
import { isAccepted, type ScriptConfig } from '@/records'

/** The script of the storyteller games as the server configures it. */
export const useCommon = defineStore('common', () => {
  const roleInfo = shallowRef<Partial<ScriptConfig>>({})
  return {
    roleInfo,
    /** Rejects without an answer. */
    async fetchRoleInfo(params = { type: 1 }) {
      const reply = await $API.myCommon.getRoleinfo(params)
      if (isAccepted(reply)) roleInfo.value = reply
      return reply
    },
  }
})
