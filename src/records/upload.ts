/**
 * Answer of `VITE_UPLOAD_GRANT` to `uId`, `key` and `method`: a request that the storage takes once. For
 * a PUT `key` is the file's name on the phone, of which the extension counts; for a DELETE it is what
 * the location ends with.
 */
export interface UploadGrant {
  readonly url: string
  readonly method: 'PUT' | 'DELETE'
  /** Where the file will lie, without a scheme. Else the storage answers the PUT with `{ location }`. */
  readonly location?: string
}
