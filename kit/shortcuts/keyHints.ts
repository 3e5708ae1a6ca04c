import { say } from '#core/formats/say.ts'
import type { Command } from '../command.ts'
import { tileKey } from './useCommandKeys.ts'

/** Keys and what they do. */
export type KeyHint = readonly [keys: string, text: string]

interface Parts {
  /** the tiles of the screen's function-key menu, when it shows one */
  tiles?: readonly Command[]
  /** the screen's own */
  extra?: readonly KeyHint[]
  /** the screen has a way back */
  back?: boolean
  /** the keys that open the search */
  search?: string
  /** the shell's menu has numbers */
  menu?: boolean
}

/** The hints of a screen in the order that all screens share; what has no key is left out. */
export function keyHints({ tiles = [], extra = [], back, search, menu }: Parts): KeyHint[] {
  const first = tiles.slice(0, 3).map((tile, place): KeyHint => [tileKey(place), tile.label])
  const hints: (KeyHint | false)[] = [
    ...first,
    tiles.length > 0 && ['F1 – F12', 'tile kholein'],
    ...extra,
    back === true && ['Esc', say('back', 'wapas')],
    search !== undefined && [search, 'Search'],
    menu === true && ['Alt+1 – 9', 'menu'],
    ['?', say('all keys', 'sab keys')],
  ]
  return hints.filter((hint): hint is KeyHint => hint !== false && hint[0] !== '')
}
