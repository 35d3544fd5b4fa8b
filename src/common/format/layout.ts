import { windowWidth } from '@/kit/device'

/** Screen pixels in the unit of which the screen is 750 wide. */
export const pxToRpx = (px: number | string) => (750 * Number.parseInt(String(px))) / windowWidth()
