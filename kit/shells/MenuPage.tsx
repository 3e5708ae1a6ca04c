import { useState } from 'react'
import { Tabs } from '../buttons/Tabs.tsx'
import type { Command } from '../command.ts'
import { ListRow } from '../data/ListRow.tsx'
import { VirtualList } from '../data/VirtualList.tsx'
import { Page } from '../frame/Page.tsx'
import { FeatureIcon } from '../icons/FeatureIcon.tsx'
import { Glyph } from '../icons/Glyph.tsx'
import { type ColumnStep, TileMenu } from '../menus/TileMenu.tsx'
import { Card } from '../surfaces/Card.tsx'
import css from './MenuPage.module.css'

interface Props {
  /** for a kind in which "Menu" means something else */
  title?: string
  subtitle?: string
  commands: readonly Command[]
  columns?: readonly ColumnStep[]
  /** names of two forms the user may switch between: tiles, and rows with the full labels */
  forms?: readonly [tiles: string, rows: string]
  foot?: string
}

/** Every tool of an edition, for windows without a side menu and for what has no row in it. */
export function MenuPage({ title = 'Menu', subtitle, commands, columns, forms, foot }: Props) {
  const [form, setForm] = useState(0)
  return (
    <Page title={title} subtitle={subtitle}>
      {forms && (
        <Tabs label="Menu" choices={forms.map((label, value) => ({ value, label }))} value={form} onChange={setForm} />
      )}
      {form === 0 ? (
        <TileMenu form="cards" commands={commands} columns={columns} />
      ) : (
        <Card space="none">
          <VirtualList
            rows={commands}
            rowKey={({ id }) => id}
            rowHeight={52}
            onOpen={({ open }) => open()}
            label="Menu"
          >
            {(command) => (
              <ListRow>
                <FeatureIcon name={command.icon} size={26} />
                <span className={css.label}>{command.label}</span>
                <Glyph name="chevron" size={16} />
              </ListRow>
            )}
          </VirtualList>
        </Card>
      )}
      {foot && <p className={css.foot}>{foot}</p>}
    </Page>
  )
}
