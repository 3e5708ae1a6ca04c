/*
 * Lets the shop add a number to its block list and take numbers off it again. The form holds the
 * typed number and reason in local state; `add` checks the number, cleans it and passes it to
 * `blockImei`. The list itself is not kept here: it comes from the `blockedImeis` documents.
 */
import { useState } from 'react'
import { dotted } from '#core/formats/texts.ts'
import { blockedImeis } from '#core/serials/imeiRecord.ts'
import { checkImeiRules, cleanImei } from '#core/serials/imeiRules.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { tellRefusal } from '#kit/fields/leadToField.ts'
import { TextField } from '#kit/fields/TextField.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { Page } from '#kit/frame/Page.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { Columns, FormCard, ImeiField } from '../forms/fields.tsx'
import { hasSerials, numberWord } from '../phoneShop.ts'
import { blockImei, unblockImei } from './blockList.ts'

/** The numbers of stolen or suspect phones. Every intake warns of them. */
export function BlockListScreen() {
  const shop = useShopController()
  const { rows } = useDocs(blockedImeis)
  // Both fields share one state object, so each change handler must spread the other field back
  // in, or typing a number would wipe the reason. In return, one call empties both after a save.
  const [typed, setTyped] = useState({ imei: '', reason: '' })
  // What the shop calls its unit number; the title, labels and the empty-list text are all built
  // around it.
  const word = numberWord(shop)

  // Runs from the button. A number that breaks the rules ends the run before anything is written,
  // and the typed text stays for correction.
  async function add() {
    const serials = hasSerials(shop)
    // The check takes the text as typed, and cleaning follows only once it has passed. Both steps
    // get the same `serials` value, so the number is judged and cleaned as the same sort.
    const problem = checkImeiRules({ imei: typed.imei, serials }, [])
    if (problem) return tellRefusal(problem)
    // `blockImei` takes a list, since a unit may carry two numbers; here there is just one. The
    // reason is optional and may go along as empty text.
    await blockImei(shop, [cleanImei(typed.imei, serials)], typed.reason)
    // Comes after the awaited write, so if `blockImei` throws, the number and reason are still in
    // the form.
    setTyped({ imei: '', reason: '' })
  }

  return (
    <Page title={`Block List (chori ${word})`}>
      <Columns>
        <FormCard title={`Chori / mashkook ${word} likhein`} icon="blocked">
          <ImeiField label={word} autoFocus value={typed.imei} onChange={(imei) => setTyped({ ...typed, imei })} />
          <TextField
            label="Wajah (optional)"
            value={typed.reason}
            onChange={(reason) => setTyped({ ...typed, reason })}
          />
          <Button kind="primary" icon="blocked" label="Block karein" enter="save" onPress={add} />
        </FormCard>
        <FormCard title={`Block list (${rows.length})`} icon="return">
          {rows.length === 0 && (
            <Text tone="muted">Koi {word} block nahi. Block kiya hua phone khareedte waqt warning aayegi.</Text>
          )}
          {rows.map(({ uid, imei, reason, at }) => (
            <Stack key={uid} row justify="space-between">
              <TwoLineText title={imei} sub={dotted(reason, dateText(at))} />
              <Button size="small" label="Hatayein" enter="skip" onPress={() => unblockImei(shop, imei)} />
            </Stack>
          ))}
        </FormCard>
      </Columns>
    </Page>
  )
}
