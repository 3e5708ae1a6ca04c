import { type ColumnStep, TileMenu } from '../../kit/menus/TileMenu.tsx'
import type { MenuPlace } from '../menu/homeTiles.ts'
import { useMenu } from '../menu/useMenu.ts'

interface Props {
  title: string
  tiles: readonly MenuPlace[]
  columns: number | readonly ColumnStep[]
  iconSize: number
}

/** Tools of the shop under their title. */
export function HomeTileGrid({ title, tiles, columns, iconSize }: Props) {
  const commands = useMenu().commands(tiles)
  if (commands.length === 0) return null
  return (
    <>
      <h2>{title}</h2>
      <TileMenu commands={commands} columns={columns} iconSize={iconSize} />
    </>
  )
}
