import { useEffect, useRef, useState } from 'react'
import { isRefused, type Refused } from '#core/database/refusal.ts'
import { dotted, errorText } from '#core/formats/texts.ts'
import { useSeenRecord } from '#core/shop/useSeenRecord.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { refuseNoNumber } from '#kit/fields/refuseNoNumber.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { openPage, openPageOnce } from '#kit/frame/openPage.ts'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { useLeaveQuestion, usePage } from '#kit/frame/PageStack.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDiscard } from '#kit/overlays/confirm.tsx'
import { dismissNotices, notice } from '#kit/overlays/notice.ts'
import { type PageForm, usePageForm } from '#kit/shapes/usePageForm.ts'
import { KeyCap } from '#kit/shortcuts/KeyCap.tsx'
import { useShortcutLabels } from '#kit/shortcuts/shortcuts.ts'
import { useShortcuts } from '#kit/shortcuts/useShortcuts.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { type BillOutput, showOrderBillMenu } from '../bills/billPaper.ts'
import { customers } from '../khata/customer.ts'
import { CustomerField, pickCustomer } from '../khata/customerParts.tsx'
import { type PrintKhata, useKhata } from '../khata/PrintKhata.ts'
import { entries, orderShortcuts } from '../menu.ts'
import { orders, orderTotal, type PrintOrder } from '../orders/order.ts'
import type { PrintOrderLine } from '../orders/orderLine.ts'
import { orderPage, preloadOrderPage } from '../pages.tsx'
import { OrderLines } from './OrderLines.tsx'
import { OrderDetails, OrderTotals } from './OrderTotals.tsx'
import { draftLine, type EditorStart, editedValues, type OrderDraft, startDraft, typedOrder } from './orderDraft.ts'
import { pickLine, QuickPick } from './pickLine.tsx'
import { useNextBillLabel } from './useNextBillLabel.ts'

export const openOrderEditor = (start: EditorStart): void => void openPage(<PrintOrderEditor {...start} />)

const emptyEditor = <PrintOrderEditor />

export const openNewOrder = (): void => openPageOnce(emptyEditor)

/** Takes a new order, or changes one. Nothing is stored until it is saved. */
function PrintOrderEditor(start: EditorStart) {
  const { order: edited } = start
  const khata = useKhata()
  const isPhone = useIsPhone()
  const form = usePageForm(() => startDraft(start, khata.settings))
  const { cust, rows } = form.values
  const taxPct = edited?.taxPct || khata.settings.taxPct
  const fields = useRef<HTMLDivElement>(null)
  const [newId] = useState(() => orders.newId())
  const save = useOrderSave(khata, form, taxPct, { edited, newId }, fields)
  const nextLabel = useNextBillLabel(khata)
  const [lastAdded, setLastAdded] = useState<number>()

  function add(line: PrintOrderLine | undefined): void {
    if (!line) return
    const row = draftLine(line)
    form.set({ rows: [...form.latest().rows, row] })
    setLastAdded(row.key)
  }
  const search = async () => add(await pickLine(khata))
  useShortcuts(orderShortcuts, { 'xk.line': search, 'xk.save': () => save() })
  useLeaveQuestion(() => form.changed.length === 0 || confirmDiscard())

  const keyOf = useShortcutLabels(orderShortcuts)
  const name = edited ? 'Order Edit' : 'Naya Order'
  const label = edited ? khata.label(edited) : nextLabel
  const calculator: PageAction = { label: 'Calculator', icon: 'calculator', run: () => openEntry(entries.calc) }
  return (
    <Page
      title={isPhone ? name : dotted(name, label)}
      subtitle={
        isPhone
          ? dotted(label, khata.get(customers, cust)?.name ?? 'Customer chunein')
          : `${keyOf('xk.line')} = line add • ${keyOf('xk.save')} = save`
      }
      actions={[isPhone ? calculator : { label: 'Line add', icon: 'add', run: search }]}
      bottom={
        <Stack row gap={8}>
          <Stack grow>
            <Text size="lineTotal">
              <Money amount={orderTotal(typedOrder(form.values, taxPct))} />
            </Text>
          </Stack>
          <Button icon="printer" label="Print" shrinks enter="skip" onPress={() => save('slip')} />
          <Button icon="whatsapp" kind="send" label="Bhejein" shrinks enter="skip" onPress={() => save('png')} />
          <Button icon="save" kind="primary" label="Save Order" enter="save" onPress={() => save()} />
        </Stack>
      }
    >
      <div ref={fields}>
        <Panes shares={[2, 1]} stackBelow={660} gap={14}>
          <Stack>
            <Card>
              <Stack>
                <CustomerField
                  khata={khata}
                  value={cust}
                  onChange={(cust) => form.set({ cust })}
                  without={edited}
                  autoFocus={!cust}
                />
                <QuickPick khata={khata} onPick={add} />
              </Stack>
            </Card>
            <OrderLines rows={rows} focused={lastAdded} onChange={(rows) => form.set({ rows })} />
            <Button
              icon="add"
              label="Line add karein"
              enter="skip"
              wide
              end={!isPhone && <KeyCap keys={keyOf('xk.line')} />}
              onPress={search}
            />
          </Stack>
          <Stack>
            <OrderTotals {...{ khata, form, taxPct, edited }} />
            <OrderDetails {...{ khata, form, edited }} />
          </Stack>
        </Panes>
      </div>
    </Page>
  )
}

/** Saves, once at a time, and goes on to the order's page; with an output it also hands out the bill. */
function useOrderSave(
  khata: PrintKhata,
  form: PageForm<OrderDraft>,
  taxPct: number,
  { edited, newId }: { edited?: PrintOrder; newId: string },
  fields: { current: HTMLElement | null },
) {
  const page = usePage()
  const isSaving = useRef(false)
  const { seen, takeIn } = useSeenRecord(
    edited,
    () => khata.get(orders, edited?.uid ?? ''),
    (order) => startDraft({ order }, khata.settings),
  )
  useEffect(preloadOrderPage, [])

  function store(draft: OrderDraft) {
    const typed = typedOrder(draft, taxPct)
    if (seen) return khata.db.changeOrder(seen.uid, editedValues(seen, typed, khata.settings), seen)
    const { method, ref } = draft
    return khata.db.addOrder(newId, typed, {
      amount: numberIn(draft.advance),
      method,
      ref: method === 'cash' ? '' : ref.trim(),
    })
  }

  async function askForCustomer(): Promise<void> {
    notice('Pehle customer chunein', true)
    const cust = await pickCustomer(khata)
    if (!cust) return
    dismissNotices()
    form.set({ cust })
  }

  return async (output?: BillOutput): Promise<void> => {
    if (isSaving.current) return
    if (!khata.get(customers, form.latest().cust)) return askForCustomer()
    const problem = refuseNoNumber(fields.current)
    if (problem) return notice(problem, true)
    isSaving.current = true
    const saved = await store(form.latest()).catch(
      (error): Refused => ({ refused: `Save nahi hua: ${errorText(error)}` }),
    )
    isSaving.current = false
    takeIn(saved, form.latest(), form.set)
    if (isRefused(saved)) return notice(saved.refused, true)
    if (edited && !output) page.close()
    else page.replace(orderPage(saved.uid))
    dismissNotices()
    notice(edited ? 'Order update ho gaya' : 'Order save ho gaya')
    if (output) await showOrderBillMenu(khata, saved, output)
  }
}
