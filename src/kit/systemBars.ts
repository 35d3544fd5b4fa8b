import { SystemBars, SystemBarsStyle, SystemBarType } from '@capacitor/core'
import { watchEffect } from 'vue'
import { onPhone, platform } from './device'

/** The phone writes its clock over the page's bar, as dark or light as the bar's own text. */
export function matchSystemBars(hasDarkText: () => boolean) {
  if (!onPhone()) return
  // The buttons at the bottom stand on the page itself, which is light.
  if (platform() === 'android') void SystemBars.setStyle({ bar: SystemBarType.NavigationBar, style: SystemBarsStyle.Light })
  watchEffect(() => {
    void SystemBars.setStyle({ bar: SystemBarType.StatusBar, style: hasDarkText() ? SystemBarsStyle.Light : SystemBarsStyle.Dark })
  })
}
