/** A length as pages hand it to a control ("320rpx", "60%", 20) in CSS. */
export const cssLength = (length: string | number) =>
  typeof length === 'number' ? `${length}px` : length.replace(/([\d.]+)rpx/g, 'calc(var(--rpx) * $1)')
