import { Geolocation } from '@capacitor/geolocation'

export interface Coordinates {
  readonly longitude: number
  readonly latitude: number
}

/** The position in WGS-84; may ask for the permission, and rejects without a position. */
export const getLocation = async (): Promise<Coordinates> => {
  const { coords } = await Geolocation.getCurrentPosition({ timeout: 15_000, maximumAge: 60_000 })
  return { longitude: coords.longitude, latitude: coords.latitude }
}
