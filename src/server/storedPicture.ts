import { uploadGrant } from '@/config'

/** The address of a picture that somebody uploaded; the storage names its place without a scheme. */
export const storedPicture = (place: string) =>
  new URL(`//${place}`, new URL(uploadGrant, location.href)).href
