import { publicPost } from '../operation'
import { storeFile } from '../records/files'
import { companyOf } from '../records/people'
import { Refusal } from '../refusal'
import { one } from '../state'

/** Where a scanned code leads. A team's code leads nowhere: only the home page knows how to sign in with it. */
const targets: Record<string, object> = {
  rcdj: { api_url: '/pages/user/login/sanCodeReg/sanCodeReg', param_name: 'data' },
  rcsp: { target_path: '/api/v5/labor-entry/upload-video' },
  yqxz: { target_path: '/pages/share/share' },
}

export const businessCodes = [
  publicPost('v5/qr-business/resolve', ({ state, params }) => {
    const code = state.businessCodes.find(({ text }) => text === params.text('content'))
    if (!code) throw new Refusal('二维码无效或已过期')
    return { abbreviation: code.kind, param_value: code.value, ...targets[code.kind] }
  }),

  publicPost('v5/labor-entry/upload-video', async ({ state, params }) => {
    const entry = one(state.siteEntries, params.number('id'))
    if (companyOf(state, one(state.persons, entry.personId)).id !== params.number('company_id')) {
      throw new Refusal('该人员不在您的公司登记入场')
    }
    entry.video = (await storeFile(state, params.file('video'))).url
  }),
]
