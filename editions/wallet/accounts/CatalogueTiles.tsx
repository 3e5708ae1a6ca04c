/*
 * Lets the user pick a wallet or bank from the catalogue by searching or by tapping a tile. The
 * typed text narrows the catalogue, and what is left is split into two titled groups, of which an
 * empty one vanishes with its title. The choice itself is not kept here: the parent is told of a
 * pick and says which entries are marked.
 */
import { useState } from 'react'
import { SearchField } from '#kit/fields/SearchField.tsx'
import { findRecords, recordMeant } from '#kit/formats/matchesSearch.ts'
import { BankLogo } from '#kit/icons/BankLogo.tsx'
import { Glyph } from '#kit/icons/Glyph.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { bankCatalogue, type CatalogueEntry } from './bankCatalogue.ts'

interface Props {
  isMarked: (entry: CatalogueEntry) => boolean
  onPick: (entry: CatalogueEntry) => void
}

const catalogueTexts = ({ name, code }: CatalogueEntry) => [name, code]

/** The wallets and banks as tiles, under a search field. */
export function CatalogueTiles({ isMarked, onPick }: Props) {
  const [text, setText] = useState('')
  const found = findRecords(bankCatalogue, text, catalogueTexts)
  // Submitting the search picks this entry without a tap; when there is none, the field gets no
  // submit action.
  const meant = recordMeant(found, text, catalogueTexts)
  // Grouping leaves out a kind with no match, so both need an empty list as default. The number in
  // the banks' title therefore counts matches, not the whole catalogue.
  const { wallet = [], bank = [] } = Object.groupBy(found, ({ kind }) => kind)
  const group = (title: string, entries: CatalogueEntry[]) =>
    entries.length > 0 && (
      <>
        <SectionTitle caption>{title}</SectionTitle>
        <Grid columns={[3, 5]} gap={8}>
          {entries.map((entry) => (
            <Card key={entry.code} flat space="small" selected={isMarked(entry)} onOpen={() => onPick(entry)}>
              <Stack gap={4} align="center">
                <Stack row gap={4}>
                  <BankLogo code={entry.code} size={30} />
                  {isMarked(entry) && <Glyph name="check" size={14} />}
                </Stack>
                <Text size="small" align="center">
                  {entry.name}
                </Text>
              </Stack>
            </Card>
          ))}
        </Grid>
      </>
    )
  const hint = 'Bank ya wallet dhoondein...'
  return (
    <Stack gap={8}>
      <SearchField label={hint} value={text} onChange={setText} onSubmit={meant && (() => onPick(meant))} />
      {group('MOBILE WALLETS', wallet)}
      {group(`BANKS (${bank.length})`, bank)}
    </Stack>
  )
}
