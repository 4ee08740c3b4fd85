import { uploadGrant } from '@/config'

/** Returns the address of an uploaded picture. `place` is its address without a scheme. */
export const storedPicture = (place: string) =>
  new URL(`//${place}`, new URL(uploadGrant, location.href)).href
