/**
 * Reply of `VITE_UPLOAD_GRANT` to `uId`, `key` and `method`: permission for one request to the
 * storage. For a PUT, `key` is a file name, of which only the extension counts; for a DELETE, it is
 * the end of the file's address.
 */
export interface UploadGrant {
  readonly url: string
  readonly method: 'PUT' | 'DELETE'
  /** Address of the uploaded file, without "https://"; missing if the reply to the PUT has it. */
  readonly location?: string
}
