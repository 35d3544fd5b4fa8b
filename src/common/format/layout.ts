import { windowWidth } from '@/kit/device'
import type { Numeric } from '../answers'

/** Screen pixels in the unit of which the screen is 750 wide. */
export const pxToRpx = (px: Numeric) => (750 * Number.parseInt(String(px))) / windowWidth()
