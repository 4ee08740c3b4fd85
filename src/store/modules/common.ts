import { defineStore } from 'pinia'
import { shallowRef } from 'vue'
import { $API } from '@/api'
import { isAccepted, type ScriptConfig } from '@/records'

/** Roles and rules of the storyteller games, as configured on the server. */
export const useCommon = defineStore('common', () => {
  const roleInfo = shallowRef<Partial<ScriptConfig>>({})
  return {
    roleInfo,
    /** Loads the roles and rules. Rejects if no reply arrives. */
    async fetchRoleInfo(params = { type: 1 }) {
      const reply = await $API.myCommon.getRoleinfo(params)
      if (isAccepted(reply)) roleInfo.value = reply
      return reply
    },
  }
})
