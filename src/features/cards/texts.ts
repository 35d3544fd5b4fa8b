import type { Id } from '@/common/answers'

/** In a text; the server sends null where it has no figure or name. */
export const known = (value?: Id | null) => (value ?? '') === '' ? '--' : value!
export const tons = (amount?: Id | null) => `${known(amount)}吨`
