/** Each file of the folder `controls` is a page of this small app: `controls.html#/controls/Tree`. */
import { createApp, type Component } from 'vue'
import { startPageStack } from '@/kit/pages'
import PageStack from '@/kit/PageStack.vue'
import '@/style.css'

const files = import.meta.glob<{ default: Component }>('./controls/*.vue')
const defaults = { title: '', barColor: '#55bac6', textColor: '#fff', background: '#f2f2f2' }

const load = async (route: string) => ({ settings: {}, component: (await files[`./${route}.vue`]!()).default })

void startPageStack({ defaults, load, entry: 'controls/Tree', leaveApp() {} })
  .then(() => createApp(PageStack).mount('#app'))
