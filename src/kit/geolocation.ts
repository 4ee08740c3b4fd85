import { Geolocation } from '@capacitor/geolocation'

export interface Coordinates {
  readonly longitude: number
  readonly latitude: number
}

/** Returns the position in WGS-84. May ask for the permission. Rejects if there is no position. */
export const getLocation = async (): Promise<Coordinates> => {
  const { coords } = await Geolocation.getCurrentPosition({ timeout: 15_000, maximumAge: 60_000 })
  return { longitude: coords.longitude, latitude: coords.latitude }
}
