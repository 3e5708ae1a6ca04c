/** Whether a drop-down, menu or calendar is open: arrows, Enter and Escape belong to it alone. */
export function hasOpenList(): boolean {
  return document.querySelector('[data-mantine-escape-popover]') !== null
}
