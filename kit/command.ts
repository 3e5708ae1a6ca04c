/** One thing the user can open or do. Tiles, menus, palette and function keys all show the same values. */
export interface Command {
  /** `<module>.<name>`, the key of its switch and its shortcut */
  id: string
  /** name of a feature icon */
  icon: string
  label: string
  /** the label where there is little space; the full one stays its accessible name */
  shortLabel?: string
  /** the key combination as shown, such as `F1` or `Alt+2` */
  key?: string
  badge?: number | string
  /** the badge asks for action now, so it is red */
  urgent?: boolean
  /** heading of the part of the menu it stands in */
  group?: string
  isNew?: boolean
  open: () => void
}
