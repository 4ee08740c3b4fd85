import { uploadGrant } from '@/config'
import { http, storage } from '@/kit'

interface Grant {
  readonly url: string
  readonly method: 'PUT' | 'DELETE'
}

/** The storage's secret stays with the operator, who grants one request at a time. */
const grantFor = async (key: string, method: Grant['method']) => {
  const { status, body } = await http<Grant>({
    url: uploadGrant,
    query: { uId: storage.get('uid'), key, method },
  })
  if (status !== 200) throw new Error(`the storage refused (${status})`)
  return body
}

const read = async (url: string) => {
  const { status, body } = await http<Blob>({ url, asBlob: true })
  if (status !== 200) throw new Error(`no file (${status})`)
  return body
}

/**
 * Stores a local file and completes with its public location, written without a scheme. The
 * storage gives it a name of its own; of `key` it keeps the extension.
 */
export const uploadFileToTencentClound = async (key: string, path: string): Promise<string> => {
  const [grant, file] = await Promise.all([grantFor(key, 'PUT'), read(path)])
  const { status, body } = await http<{ location: string }>({ ...grant, body: file })
  if (status !== 200 || !body.location) throw new Error(`the upload failed (${status})`)
  const stored = await read(new URL(`//${body.location}`, grant.url).href)
  if (stored.size !== file.size) throw new Error('the file did not arrive whole')
  return body.location
}

/** Removes an object that this player uploaded. */
export const deleteFileToTencentClound = async (key: string) => {
  const { status, body } = await http({ ...(await grantFor(key, 'DELETE')) })
  if (status !== 200) throw new Error(`the storage refused (${status})`)
  return body
}
