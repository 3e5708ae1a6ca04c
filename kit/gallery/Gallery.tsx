/*
 * Shows the samples of the kit inside one KitProvider and AppFrame, with a bar to change kind,
 * scheme and part. The props only seed the state: after the first render the bar decides, and a
 * later change of kind, dark or part from outside has no effect, while animations is passed on at
 * each render. The list of samples comes ready sorted from Sample.ts.
 */
import { useState } from 'react'
import { type BusinessType, businessTypes, kinds } from '#core/kinds.ts'
import { type Choice, textChoices } from '../buttons/Chips.tsx'
import { Switch } from '../buttons/Switch.tsx'
import { Dropdown } from '../fields/Dropdown.tsx'
import { AppFrame } from '../frame/AppFrame.tsx'
import { KitProvider } from '../theme/KitProvider.tsx'
import { Text } from '../typography/Text.tsx'
import css from './Gallery.module.css'
import { samples } from './Sample.ts'

interface Props {
  kind?: BusinessType
  dark?: boolean
  animations?: boolean
  /** shows one folder or one sample alone */
  part?: string
}

const kindChoices: Choice<BusinessType | undefined>[] = [
  { value: undefined, label: 'Signed out' },
  ...businessTypes.map((kind) => ({ value: kind, label: kinds[kind].shortName })),
]
/**
 * Folders and titles share one list. The set keeps a name that is both, such as Fields, from being
 * offered twice.
 */
const names = new Set(samples.flatMap(({ group, title }) => [group, title]))
const parts = [{ value: '', label: 'All components' }, ...textChoices([...names])]

/** The samples of the kit in the look of one business kind. */
export function Gallery(asked: Props) {
  const [kind, setKind] = useState(asked.kind)
  const [dark, setDark] = useState(asked.dark ?? false)
  const [part, setPart] = useState(asked.part ?? '')
  // An empty part lets all through. Otherwise the match is exact: "Buttons" shows each sample of
  // that folder, "Button" the one with that title, and an unknown name leaves the page empty.
  const shown = samples.filter(({ group, title }) => !part || part === group || part === title)
  return (
    <KitProvider kind={kind} dark={dark} animations={asked.animations}>
      <AppFrame>
        <div className={css.scroll}>
          <header className={css.bar}>
            <Dropdown label="Kind" hideLabel size="small" choices={kindChoices} value={kind} onChange={setKind} />
            <Dropdown label="Part" hideLabel size="small" choices={parts} value={part} onChange={setPart} />
            <Switch first label="Dark" on={dark} onChange={setDark} />
          </header>
          <main className={css.page}>
            {shown.map(({ title, group, Sample }) => (
              <section key={title} className={css.sample}>
                <Text as="h2" size="caption">
                  {group} • {title}
                </Text>
                <Sample />
              </section>
            ))}
          </main>
        </div>
      </AppFrame>
    </KitProvider>
  )
}
