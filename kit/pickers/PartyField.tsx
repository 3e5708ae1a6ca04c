import type { KeyboardEvent } from 'react'
import { say } from '#core/formats/say.ts'
import { FieldButton } from '../fields/FieldButton.tsx'
import { FieldFrame, type FieldProps } from '../fields/FieldFrame.tsx'
import { Glyph } from '../icons/Glyph.tsx'
import css from './PartyField.module.css'
import { type Party, type PartyChoice, pickParty } from './pickParty.tsx'

interface Props extends FieldProps {
  parties: readonly Party[]
  /** id of the chosen party, empty for none */
  value: string
  onChange: (id: string) => void
  /** faint text while none is chosen */
  placeholder?: string
  /** heads the picker; the label unless given */
  title?: string
  autoFocus?: boolean
  hint?: string
  /** said when no party matches */
  none?: string
  countText?: PartyChoice['countText']
  create?: (name: string, phone: string) => Promise<Party>
}

/** What is typed on the field goes into the search, which has the focus before the letter arrives. */
const isLetter = ({ key, ctrlKey, altKey, metaKey }: KeyboardEvent) =>
  /^[\p{L}\d]$/u.test(key) && !ctrlKey && !altKey && !metaKey

/** A form's field for a customer, supplier or agent: a press or a typed letter opens the search. */
export function PartyField(props: Props) {
  const { parties, value, onChange, placeholder = say('Select party', 'Party select karein') } = props
  const party = parties.find((candidate) => candidate.id === value)
  const hasNamesake = parties.some(({ id, name }) => id !== value && name === party?.name)
  const open = async () => {
    const picked = await pickParty({
      title: props.title ?? props.label,
      hint: props.hint,
      none: props.none,
      parties,
      countText: props.countText,
      create: props.create,
    })
    if (picked) onChange(picked.id)
  }
  return (
    <FieldFrame
      {...props}
      after={
        value ? (
          <FieldButton icon="close" label={say('Remove', 'Hatayein')} onPress={() => onChange('')} />
        ) : (
          <Glyph name="open_list" />
        )
      }
    >
      {(control) => (
        <button
          type="button"
          {...control}
          className={`${control.className} ${css.field}`}
          disabled={props.disabled}
          autoFocus={props.autoFocus}
          data-empty={party ? undefined : ''}
          onClick={open}
          onKeyDown={(event) => isLetter(event) && open()}
        >
          {party
            ? [party.name, (!hasNamesake && party.group) || party.detail].filter(Boolean).join('  •  ')
            : placeholder}
        </button>
      )}
    </FieldFrame>
  )
}
