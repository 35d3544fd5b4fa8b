/** Each file of the folder `controls` is a page of this small app: `controls.html#/controls/Tree`. */
import { createApp, type Component } from 'vue'
import { startPageStack } from '@/kit/pages'
import PageStack from '@/kit/PageStack.vue'
import '@/style.css'

const files = import.meta.glob<{ default: Component }>('./controls/*.vue')
const loaders = Object.fromEntries(Object.entries(files).map(([path, load]) => [path.slice(2, -4), load]))
const table = Object.fromEntries(Object.keys(loaders).map(route => [route, {}]))
const defaults = { title: '', barColor: '#55bac6', textColor: '#fff', background: '#f2f2f2' }

void startPageStack({ table, defaults, load: async route => loaders[route]?.(), entry: 'controls/Tree', exitApp() {} })
  .then(() => createApp(PageStack).mount('#app'))
