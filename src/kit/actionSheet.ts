import { ActionSheet } from 'vant'
import 'vant/es/action-sheet/style/index'
import { showPopUp } from './popUp'

/** Shows a list of items. Resolves with the index of the chosen item, or -1 if none was chosen. */
export const actionSheet = async (
  items: readonly (string | { readonly name: string; readonly icon: string })[],
): Promise<number> => {
  let picked = -1
  // Ignore taps until the list is open: a quick second tap would choose an item by accident.
  let isOpened = false
  const sheet = showPopUp(ActionSheet, {
    actions: items.map((item) => (typeof item === 'string' ? { name: item } : item)),
    cancelText: '取消',
    transitionAppear: true,
    onOpened: () => (isOpened = true),
    onSelect(_: unknown, index: number) {
      if (!isOpened) return
      picked = index
      sheet.close()
    },
    'onUpdate:show': () => isOpened && sheet.close(),
  })
  await sheet.closed
  return picked
}
