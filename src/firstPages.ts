import type { PageSettings, WindowDefaults } from '@/kit/pages'

export const windowDefaults: WindowDefaults = {
  title: '您好，Halvix智能管理系统用户',
  barColor: '#55BAC6',
  textColor: '#ffffff',
}

/** What people start with. All other pages come with the table that names them, which grows with each. */
export const firstPages = {
  'pages/user/startPage': { title: '', quit: true, blank: true, public: true },
  'pages/user/login/login': { title: '', bar: 'none', public: true },
  'pages/user/index/index': { bar: 'none', darkText: true },
} as const satisfies Record<string, PageSettings>
