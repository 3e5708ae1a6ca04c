import { dotted } from '#core/formats/texts.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { RemoveButton } from '#kit/buttons/RemoveButton.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useKhata } from '../khata/PrintKhata.ts'
import { deleteRecord } from '../recordForms.ts'
import { deletedMeanwhile } from '../records.ts'
import { materialAmount, materials, type PrintMaterial, stockMoves } from './material.ts'
import { addStockEntry, editMaterial } from './materialForms.tsx'

export const showMaterialSheet = ({ uid, name }: PrintMaterial): Promise<unknown> =>
  openSheet({ title: name, width: 480, content: (close) => <MaterialSheet uid={uid} close={close} /> })

/** The account of a roll or a counted material, and its entries. */
function MaterialSheet({ uid, close }: { uid: string; close: () => void }) {
  const khata = useKhata()
  const moves = useDocs(stockMoves).where('stock', uid)
  const material = khata.get(materials, uid)
  if (!material) return <Text tone="muted">{deletedMeanwhile}</Text>
  const { moved, used, left, isLow } = khata.stockOf(material)
  const edit = () => {
    close()
    return editMaterial(khata, material)
  }
  return (
    <Stack>
      <div>
        <KeyValueRow label="Shuru" value={materialAmount(material, material.opening)} />
        <KeyValueRow label="Aaya (+)" value={materialAmount(material, moved)} />
        <KeyValueRow label="Orders mein laga" value={materialAmount(material, used)} />
        <KeyValueRow label="Baqi" total tone={isLow ? 'danger' : 'success'} value={materialAmount(material, left)} />
      </div>
      <Panes shares={[2, 1]} stackBelow={0}>
        <Button kind="primary" icon="add" label="Maal add / kam" wide onPress={() => addStockEntry(khata, material)} />
        <Button icon="edit" label="Edit" wide onPress={edit} />
      </Panes>
      <SectionTitle caption>Entries</SectionTitle>
      {moves.length === 0 && <Text tone="muted">{khata.loaded ? 'Koi entry nahi' : '…'}</Text>}
      <VirtualList label="Entries" rows={moves} rowKey={(move) => move.uid} rowHeight={52}>
        {({ uid, qty, cost, date, note }) => (
          <ListRow>
            <IconBadge icon={qty < 0 ? 'arrow_down' : 'arrow_up'} tone={signTone(qty)} size={30} round />
            <TwoLineText
              title={dotted((qty < 0 ? '' : '+') + materialAmount(material, qty), cost > 0 && money(cost))}
              sub={dotted(dateText(date), note)}
            />
            <RemoveButton
              label="Entry delete"
              onPress={() =>
                deleteRecord(khata, stockMoves, uid, {
                  title: 'Entry delete?',
                  text: 'Ye stock entry hata di jaye gi.',
                })
              }
            />
          </ListRow>
        )}
      </VirtualList>
    </Stack>
  )
}
