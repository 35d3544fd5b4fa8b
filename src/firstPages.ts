import type { PageSettings, WindowDefaults } from '@/kit/pages'

export const windowDefaults: WindowDefaults = {
  title: '您好，Halvix智能管理系统用户',
  barColor: '#55BAC6',
  textColor: '#ffffff',
}

/** An entry of the page table. The type in front is what the page must be told; without it, nothing. */
export const page = <Told extends object>(settings: PageSettings): PageSettings & { readonly told?: Told } => settings

/** What people start with. All other pages come with the table that names them, which grows with each. */
export const firstPages = {
  'pages/user/startPage': { title: '', quit: true, blank: true, public: true },
  'pages/user/login/login': page<{ type?: 1 }>({ title: '', ownBar: true, public: true }),
  'pages/user/index/index': { ownBar: true, darkText: true, forNewcomers: true },
} as const satisfies Record<string, PageSettings>
