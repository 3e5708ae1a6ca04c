/*
 * Shows a form page on which colours are added by typing and removed by pressing their chip. The
 * list of colours is the only thing that save looks at: an empty list gives a message, any other
 * gives undefined.
 */
import { useState } from 'react'
import { Chip } from '../../buttons/Chip.tsx'
import { ChipGroup } from '../../buttons/Chips.tsx'
import { AddField } from '../../fields/AddField.tsx'
import { Stack } from '../../layout/Stack.tsx'
import { FormPage } from '../../shapes/FormPage.tsx'
import { SectionCard } from '../../surfaces/SectionCard.tsx'

export const title = 'FormPage with AddField and ChipGroup'
export const group = 'Page shapes'

export function Sample() {
  const [colours, setColours] = useState(['Black', 'White'])
  const [typed, setTyped] = useState('')
  function add() {
    // Trims first, so that "White " is found to be there already and "  " becomes empty and is
    // filtered out. Case counts: "white" would be added beside "White". The chips use the colour
    // as key, so the list must stay free of duplicates.
    setColours([...new Set([...colours, typed.trim()])].filter(Boolean))
    setTyped('')
  }
  return (
    <FormPage
      title="Naya Article"
      isChanged={false}
      saveLabel="Article save karein"
      save={() => (colours.length === 0 ? 'Color chunein.' : undefined)}
    >
      <SectionCard title="Colors">
        <Stack>
          <AddField label="Color" value={typed} onChange={setTyped} onAdd={add} />
          <ChipGroup label="Colors">
            {colours.map((colour) => (
              <Chip
                key={colour}
                label={colour}
                icon="close"
                selected
                onPress={() => setColours(colours.filter((other) => other !== colour))}
              />
            ))}
          </ChipGroup>
        </Stack>
      </SectionCard>
    </FormPage>
  )
}
