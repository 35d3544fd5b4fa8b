interface Box {
  left: number
  top: number
  right: number
  bottom: number
}

/**
 * Where a menu unfolds inside `area`, as distances from its edges: from the trigger's left edge to the right, and
 * downwards, unless it would leave the area.
 */
export function menuPlace(trigger: Box, menu: { width: number; height: number }, area: Box) {
  const fitsRight = trigger.left + menu.width < area.right
  const fitsBelow = trigger.bottom + menu.height < area.bottom || trigger.top - area.top < menu.height
  return {
    ...(fitsRight ? { left: `${trigger.left - area.left}px` } : { right: `${Math.max(0, area.right - trigger.right)}px` }),
    ...(fitsBelow ? { top: `${trigger.bottom - area.top}px` } : { bottom: `${area.bottom - trigger.top}px` }),
  }
}
