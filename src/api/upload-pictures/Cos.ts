import { uploadGrant } from '@/config'
import { http, storage } from '@/kit'
import type { UploadGrant } from '@/records'

/** Storages also say that something was made, or that nothing is there any more. */
const isSuccess = (status: number) => status >= 200 && status < 300

/** The storage's secret stays with the operator, who grants one request at a time. */
const grantFor = async (key: string, method: UploadGrant['method']) => {
  const { status, body } = await http<UploadGrant>({
    url: uploadGrant,
    query: { uId: storage.get('uid'), key, method },
  })
  if (status !== 200) throw new Error(`the storage refused (${status})`)
  return body
}

const download = async (url: string) => {
  const { status, body } = await http<Blob>({ url, asBlob: true })
  if (status !== 200) throw new Error(`no file (${status})`)
  return body
}

/**
 * Stores a local file and completes with its public location, written without a scheme. The
 * storage gives it a name of its own; of `key` it keeps the extension.
 */
export const uploadFileToTencentClound = async (key: string, path: string): Promise<string> => {
  const [{ url, method, location: granted }, file] = await Promise.all([
    grantFor(key, 'PUT'),
    download(path),
  ])
  const { status, body } = await http<{ location?: string }>({ url, method, body: file })
  const location = granted ?? body.location
  if (!isSuccess(status) || !location) throw new Error(`the upload failed (${status})`)
  const stored = await download(new URL(`//${location}`, url).href)
  if (stored.size !== file.size) throw new Error('the file did not arrive whole')
  return location
}

/** Removes an object that this player uploaded. */
export const deleteFileToTencentClound = async (key: string) => {
  const { url, method } = await grantFor(key, 'DELETE')
  const { status, body } = await http({ url, method })
  if (!isSuccess(status)) throw new Error(`the storage refused (${status})`)
  return body
}
