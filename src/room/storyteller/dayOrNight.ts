import { useGame } from '@/store'

let end: ReturnType<typeof setTimeout> | undefined

/** The sun or the moon rises over the board for this time, though the last one still stands there. ms */
export const showDayOrNight = (time: number) => {
  const game = useGame()
  clearTimeout(end)
  game.setGameTime(true)
  end = setTimeout(() => game.setGameTime(false), time)
}
