import { type ReactNode, useState } from 'react'
import { Kept } from './Stage.tsx'

interface Props {
  selected: string
  /** Draws a tab by its key, from the first time it is selected. */
  tab: (key: string) => ReactNode
}

/** The tabs of a shell: each is drawn when it is first opened and keeps its state from then on. */
export function KeptTabs({ selected, tab }: Props) {
  const [opened, setOpened] = useState([selected])
  if (!opened.includes(selected)) setOpened([...opened, selected])
  return opened.map((key) => (
    <Kept key={key} shown={key === selected}>
      {tab(key)}
    </Kept>
  ))
}
