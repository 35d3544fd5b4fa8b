/*
 * Answers what the app asks about itself through public routes: a flag on group registration, the
 * newest version and the agreements. The version sits in the state, put there by seed, while the
 * agreements are constants of this module.
 */
import { publicGet, publicPost, type Feature } from '../../feature'
import { Refusal } from '../../refusal'

declare module '../../state' {
  interface State {
    newestVersion: { code: number; name: string; info: string; downloadUrl: string }
  }
}

/** What the app asks about itself. */
export const appInfo: Feature = {
  // A single object and not a table, so it is assigned whole; version/getinfo relies on it being
  // there.
  seed(state) {
    state.newestVersion = { code: 407, name: '4.0.7', info: '', downloadUrl: '' }
  },

  operations: [
    publicGet('message/appInfo', () => ({ is_close_group_register: 0 })),

    publicGet('version/getinfo', ({ state, params }) => {
      const { code, name, info, downloadUrl } = state.newestVersion
      // Only a greater code counts as newer: with 407 stored, an app that sends 406 gets status 1,
      // while 407 and 408 get 0. The version's details are sent in either case.
      const isNewer = code > params.number('version')
      return { status: isNewer ? 1 : 0, versionCode: code, versionName: name, versionInfo: info, downloadUrl }
    }),

    // The agreements also open in plain web pages, which sign nothing.
    publicPost('agreement/show/:kind', ({ params }) => {
      // The constant stands further down, which works because the handler runs only after the
      // module has loaded. An unknown kind finds no text and is refused.
      const content = agreements[params.text('kind')]
      if (!content) throw new Refusal('协议不存在')
      return { content }
    }, { needsSignature: false }),
  ],
}

/** Texts by the kind under which the app asks for them. */
const agreements: Record<string, string> = {
  service: `
    <h2>Tandrel服务协议</h2>
    <p>欢迎使用Tandrel。注册或登录即表示您已阅读并同意本协议。</p>
    <h3>一、服务内容</h3>
    <p>Tandrel为施工企业及其班组提供考勤、审批、项目、材料、工资等移动办公服务。具体功能由您所在的企业开通，并按您的身份显示。</p>
    <h3>二、账号</h3>
    <p>账号以手机号注册，仅限本人使用。请妥善保管密码；发现账号被他人使用时，请立即修改密码并告知企业管理员。</p>
    <h3>三、使用规范</h3>
    <p>请如实填写签到、日志、费用等信息。代他人签到、伪造位置或上传虚假凭证的，企业有权按其制度处理。</p>
    <h3>四、数据归属</h3>
    <p>业务数据归您所在的企业所有。您离职后，企业仍可依法保留与劳动用工有关的记录。</p>
    <h3>五、协议变更</h3>
    <p>协议如有重要变更，我们会在变更生效前七日在应用内通知您。</p>`,
  private: `
    <h2>Tandrel隐私政策</h2>
    <p>我们只收集提供服务所必需的信息，并在每次使用手机权限之前说明用途。</p>
    <h3>一、我们收集的信息</h3>
    <ul>
      <li>手机号、姓名、身份证号：用于实名登记和签订劳动合同。</li>
      <li>位置：仅在签到、签退和拍摄水印照片时读取，不在后台持续定位。</li>
      <li>照片、视频、录音：仅上传您主动选择或拍摄的内容。</li>
    </ul>
    <h3>二、信息的使用</h3>
    <p>您的信息仅供您所在的企业按其管理权限查看，我们不会将其出售或用于广告推送。</p>
    <h3>三、信息的保存</h3>
    <p>信息保存在中国境内。注销账号后，我们会删除您的个人资料；法律要求保留的用工记录除外。</p>
    <h3>四、您的权利</h3>
    <p>您可以在“个人信息”中查看、更正个人资料或注销账号，也可以通过“意见反馈”与我们联系。</p>`,
}
