/**
 * Permission to upload or delete one file. The server sends it from the address in
 * `VITE_UPLOAD_GRANT`, for the parameters `uId`, `key` and `method`. For a PUT, `key` is a file
 * name, of which only the extension counts; for a DELETE, it is the end of the file's address.
 */
export interface UploadGrant {
  readonly url: string
  readonly method: 'PUT' | 'DELETE'
  /** Address of the uploaded file, without "https://"; missing if the PUT's reply contains it. */
  readonly location?: string
}
