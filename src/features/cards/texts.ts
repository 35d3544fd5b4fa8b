import type { Numeric } from '@/common/answers'


/** In a text; the server sends null where it has no figure or name. */
export const known = (value?: Numeric | null) => (value ?? '') === '' ? '--' : value!
export const tons = (amount?: Numeric | null) => `${known(amount)}吨`
