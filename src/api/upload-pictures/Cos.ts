import { uploadGrant } from '@/config'
import { http, storage } from '@/kit'
import type { UploadGrant } from '@/records'

/** Whether a request succeeded: storages also reply with 201 (created) or 204 (no content). */
const isSuccess = (status: number) => status >= 200 && status < 300

/** Gets permission for one upload or deletion: only the operator knows the storage's secret. */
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
  if (status !== 200) throw new Error(`the download failed (${status})`)
  return body
}

/**
 * Uploads a local file and resolves with its public address, without "https://". The file gets a
 * new name there, but keeps the file extension of `key`.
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

/** Deletes a file that this player has uploaded. */
export const deleteFileToTencentClound = async (key: string) => {
  const { url, method } = await grantFor(key, 'DELETE')
  const { status, body } = await http({ url, method })
  if (!isSuccess(status)) throw new Error(`the storage refused (${status})`)
  return body
}
