import { useGame } from '@/store'

let end: ReturnType<typeof setTimeout> | undefined

/** Shows the sun or the moon for `time` ms. If one is already visible, the time starts again. */
export const showDayOrNight = (time: number) => {
  const game = useGame()
  clearTimeout(end)
  game.setGameTime(true)
  end = setTimeout(() => game.setGameTime(false), time)
}
