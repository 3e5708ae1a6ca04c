import { TileMenu } from '#kit/menus/TileMenu.tsx'
import { Text } from '#kit/typography/Text.tsx'
import type { MenuEntry } from '../menu/MenuEntry.ts'
import { useMenu } from '../menu/useMenu.ts'

interface Props {
  title: string
  tiles: readonly MenuEntry[]
  /** tiles per row, unless all of them fit in one row */
  columns: number
  iconSize: number
}

/** Tools of the shop under their title. */
export function HomeTileGrid({ title, tiles, columns, iconSize }: Props) {
  const commands = useMenu().commands(tiles)
  if (commands.length === 0) return null
  const count = commands.length
  const steps = [
    [640, Math.min(count, 8)],
    [0, Math.ceil(count / Math.ceil(count / columns))],
  ] as const
  return (
    <>
      <Text as="h2" size="heading">
        {title}
      </Text>
      <TileMenu commands={commands} columns={steps} iconSize={iconSize} />
    </>
  )
}
