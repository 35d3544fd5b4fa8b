import type { Id } from '@/common/answers'
import { endSession, hasExpired } from '@/common/request'
import { sessionToken } from '@/common/session'
import { HandleInterfaceParameters } from '@/common/signing'
import { uploadFile, withQuery, type Transfer } from '@/kit/http'

export interface UploadTarget {
  url: string
  /** The multipart field that carries the file. */
  field?: string
  fileName?: string
  form?: Record<string, unknown>
  headers?: Record<string, string>
  /** Where the session token goes; nowhere when absent. */
  token?: 'query' | 'form'
  /** Signs the form like the parameters of a request. */
  signed?: boolean
  /** The answer's statuses that mean success. */
  accepted?: number[]
}

interface UploadedFile {
  xfileid?: Id
  url?: string
  domain_url?: string
  thumb_url?: string
  cover_url?: string
  person_count?: number
}

export interface UploadAnswer<T = UploadedFile> {
  status: number
  message?: string
  data?: T
}

export interface UploadReply<T = UploadedFile> {
  accepted: boolean
  statusCode: number
  /** The body as it came. */
  data: string
  /** The parsed body; absent when it wasn't a record. */
  answer?: UploadAnswer<T>
}

/**
 * Sends one file and judges the answer. A refusal is a reply too; only a transfer without an answer fails.
 *
 *     const { accepted, answer } = await sendFile(path, { url, token: 'query', signed: true }).result
 */
export function sendFile<T = UploadedFile>(
  path: string,
  target: UploadTarget,
  onProgress?: (percent: number) => void,
): Transfer<UploadReply<T>> {
  const token = sessionToken()
  const form = target.token === 'form' ? { ...target.form, token } : { ...target.form }
  const { result, abort } = uploadFile({
    url: target.token === 'query' ? withQuery(target.url, { token }) : target.url,
    path,
    field: target.field,
    fileName: target.fileName,
    form: target.signed ? HandleInterfaceParameters(form) : form,
    headers: target.headers,
    onProgress,
  })
  return {
    abort,
    result: result.then(async ({ status, body }) => {
      const reply = judge<T>(status, body, target.accepted)
      if (hasExpired(reply.answer)) await endSession(token).catch(() => {})
      return reply
    }),
  }
}

function judge<T>(statusCode: number, data: string, acceptedStatuses = [1000]): UploadReply<T> {
  const answer = readAnswer<T>(data)
  const accepted = [200, 201, 204].includes(statusCode) && answer !== undefined && acceptedStatuses.includes(answer.status)
  return { accepted, statusCode, data, answer }
}

function readAnswer<T>(text: string) {
  try {
    const answer = JSON.parse(text) as UploadAnswer<T> | null
    return typeof answer === 'object' ? answer ?? undefined : undefined
  } catch {
    return undefined
  }
}
