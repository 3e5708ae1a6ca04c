export interface TileSection {
  title: string
  /** how many of the commands it takes, in their order */
  count: number
}

/** Distributes the commands over the sections by their counts; the rest goes under "Aur". */
export function dealTiles<Tile>(commands: readonly Tile[], sections: readonly TileSection[]) {
  let dealt = 0
  const filled = sections.map(({ title, count }) => {
    const tiles = commands.slice(dealt, dealt + count)
    dealt += tiles.length
    return { title, tiles }
  })
  return [...filled, { title: 'Aur', tiles: commands.slice(dealt) }].filter(({ tiles }) => tiles.length > 0)
}
