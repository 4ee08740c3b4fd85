type City = readonly [name: string, longitude: number, latitude: number]

const cities: readonly City[] = [
  ['北京', 116.4, 39.9],
  ['上海', 121.5, 31.2],
  ['广州', 113.3, 23.1],
  ['深圳', 114.1, 22.5],
  ['杭州', 120.2, 30.3],
  ['成都', 104.1, 30.7],
  ['武汉', 114.3, 30.6],
  ['西安', 108.9, 34.3],
  ['沈阳', 123.4, 41.8],
  ['昆明', 102.7, 25.0],
]

/** Returns the city nearest to a position, for the player's profile. */
export const nearestCity = (longitude: number, latitude: number): string => {
  const distance = ([, east, north]: City) => Math.hypot(east - longitude, north - latitude)
  return cities.reduce((best, city) => (distance(city) < distance(best) ? city : best))[0]
}

/** Returns the city for the profile of robot number `count`; "" for some robots. */
export const cityOf = (count: number): string => cities[count % (cities.length + 3)]?.[0] ?? ''
