/*
 * Checks for a network when the page mounts and again five seconds after the page is shown. If a
 * network is found, the "no network" panel closes and the other one opens, unless storage notes
 * that it has opened before.
 */
import { onBeforeUnmount, onMounted, ref } from 'vue'
import { networkType, onShow, storage } from '@/kit'

/** Panels of the sign-in page: "no network", and the permissions needed (normally shown once). */
export const useLoginPanels = () => {
  const wuwang_show = ref(false)
  const showIOSModal = ref(false)
  let check: ReturnType<typeof setTimeout> | undefined

  const hasNetwork = async () => (await networkType()) !== 'none'

  const wuwang_chognshi = (shown: boolean) => {
    wuwang_show.value = shown
    if (storage.get('onceIOSModal')) return
    storage.set('onceIOSModal', true)
    showIOSModal.value = true
  }

  onMounted(async () => {
    if (await hasNetwork()) wuwang_chognshi(false)
  })
  onShow(() => {
    // Showing the page again restarts the wait, so that one timer at most is pending.
    clearTimeout(check)
    check = setTimeout(async () => {
      if (await hasNetwork()) wuwang_chognshi(false)
      else wuwang_show.value = true
    }, 5000)
  })
  onBeforeUnmount(() => clearTimeout(check))

  return { wuwang_show, showIOSModal, wuwang_chognshi }
}
