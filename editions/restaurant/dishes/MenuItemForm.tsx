import { useState } from 'react'
import { changedValues } from '#core/database/documents/docFamily.ts'
import { accepted } from '#core/database/refusal.ts'
import { errorText } from '#core/formats/texts.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useSeenRecord } from '#core/shop/useSeenRecord.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { Barcode } from '#documents/codes/Code.tsx'
import { useSettings } from '#editions/shared/settings/useSettings.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { type Choice, textChoices } from '#kit/buttons/Chips.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { FieldButton } from '#kit/fields/FieldButton.tsx'
import { PhotoField } from '#kit/fields/PhotoField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { cameraScan } from '#kit/files/cameraScan.tsx'
import { pickPhoto } from '#kit/files/pickPhoto.ts'
import type { PageAction } from '#kit/frame/Page.tsx'
import { usePage } from '#kit/frame/PageStack.tsx'
import { useBarcodeField } from '#kit/keyboard/useBarcodeField.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import type { FormState } from '#kit/overlays/openForm.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { Photo } from '#kit/pictures/Photo.tsx'
import { FormPage } from '#kit/shapes/FormPage.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { restaurantCalls } from '../calls.ts'
import { printDishLabel } from '../papers/dishLabel.ts'
import { restaurantSettings, withOthers } from '../settings/settings.ts'
import { photoSource } from './DishPhoto.tsx'
import { draftOf, type ItemDraft, itemOf, itemProblem } from './itemDraft.ts'
import { DealRows, PriceFields, RecipeRows, SizeRows } from './itemFields.tsx'
import { builtInPhotos, type MenuItem, menuItems } from './menuItem.ts'

const typeChoices: Choice<MenuItem['type']>[] = [
  { value: 'normal', label: 'Normal' },
  { value: 'sizes', label: 'Sizes' },
  { value: 'deal', label: 'Deal' },
]

export function MenuItemForm({ item, category }: { item?: MenuItem; category?: string }) {
  const shop = useShopController()
  const page = usePage()
  const settings = useSettings(restaurantSettings)
  const [stored] = useState(() => {
    const first = { cat: category || settings.cats[0], station: settings.stations[0] }
    return item ?? menuItems.make(first, menuItems.newId())
  })
  const [start] = useState(() => draftOf(stored))
  const [values, setValues] = useState(start)
  const form = { values, set: (change: Partial<ItemDraft>) => setValues((draft) => ({ ...draft, ...change })) }
  const find = useDocs(menuItems).get
  const calls = restaurantCalls(shop)
  const { seen, takeIn } = useSeenRecord(item, () => find(stored.uid), draftOf)

  async function save(): Promise<string | undefined> {
    const next = itemOf(values, find)
    const problem = itemProblem(next)
    if (problem) return problem
    const answer = await (seen
      ? calls.changeMenuItem(seen.uid, changedValues<Partial<MenuItem>>(seen, next), seen)
      : calls.addMenuItem(stored.uid, { ...next, sort: 0 }))
    takeIn(answer, values, setValues)
    accepted(answer)
    return void page.close()
  }

  async function remove(): Promise<void> {
    if (!(await confirmDelete({ title: 'Delete?', text: stored.name }))) return
    accepted(await calls.deleteMenuItem(stored.uid))
    page.close()
  }

  const actions: PageAction[] = [
    { label: 'Label print', icon: 'barcode', run: () => printDishLabel(shop, stored) },
    { label: 'Delete', icon: 'delete', kind: 'danger', run: remove },
  ]
  return (
    <FormPage
      title={item ? 'Item edit' : 'Naya menu item'}
      subtitle={values.name || 'Menu'}
      actions={item && actions}
      isChanged={values !== start}
      saveLabel="Save"
      save={save}
    >
      <Panes stackBelow={760}>
        <Card>
          <Stack gap={12}>
            <MainFields {...form} stored={stored} isNew={!item} />
          </Stack>
        </Card>
        <Card>
          <Stack gap={12}>
            {values.type === 'sizes' ? <SizeRows {...form} /> : <PriceFields {...form} />}
            {values.type === 'deal' && <DealRows {...form} />}
            <TextField
              label="Description (customer QR menu par)"
              lines={2}
              value={values.desc}
              onChange={(desc) => form.set({ desc })}
            />
            <BarcodeField {...form} />
            {settings.inventory && <RecipeRows {...form} />}
          </Stack>
        </Card>
      </Panes>
    </FormPage>
  )
}

/** `stored` keeps its category and station on offer, also when the settings no longer have them. */
function MainFields({ values, set, stored, isNew }: FormState<ItemDraft> & { stored: MenuItem; isNew: boolean }) {
  const settings = useSettings(restaurantSettings)
  return (
    <>
      <Stack row>
        <PhotoField
          label="Photo"
          value={photoSource(values.photo)}
          pick={pickMenuPhoto}
          onChange={(photo) => set({ photo })}
        />
      </Stack>
      <Segmented
        label="Item ki qism"
        wide
        choices={typeChoices}
        value={values.type}
        onChange={(type) => set({ type })}
      />
      <TextField
        label="Item ka naam"
        isPrivate
        autoFocus={isNew}
        value={values.name}
        onChange={(name) => set({ name })}
      />
      <Dropdown
        label="Category"
        choices={textChoices(withOthers(settings.cats, [stored.cat]))}
        value={values.cat}
        onChange={(cat) => set({ cat })}
      />
      <Dropdown
        label="Kitchen station"
        choices={textChoices(withOthers(settings.stations, [stored.station]))}
        value={values.station}
        onChange={(station) => set({ station })}
      />
      <Switch
        label="Active"
        detail="Band item order screen aur QR menu par nahi aata"
        on={values.active}
        onChange={(active) => set({ active })}
      />
    </>
  )
}

function BarcodeField({ values, set }: FormState<ItemDraft>) {
  const barcodeField = useBarcodeField((barcode) => set({ barcode }))
  const scan = async () => set({ barcode: (await cameraScan()) ?? values.barcode })
  return (
    <>
      <TextField
        ref={barcodeField}
        label="Barcode"
        isPrivate
        suffix={<FieldButton icon="scan" label="Camera scan" onPress={scan} />}
        value={values.barcode}
        onChange={(barcode) => set({ barcode })}
      />
      {values.barcode.trim() && <Barcode text={values.barcode.trim()} width={220} height={60} />}
    </>
  )
}

async function pickMenuPhoto(): Promise<string | undefined> {
  const choice = await openSheet<string>({
    title: 'Item ki photo',
    width: 440,
    content: (close) => (
      <Grid columns={[4, 4]} gap={8}>
        {builtInPhotos.map((name) => (
          <Card key={name} space="none" label={name} onOpen={() => close(`asset:${name}.jpg`)}>
            <Photo source={photoSource(`asset:${name}.jpg`)} />
          </Card>
        ))}
      </Grid>
    ),
    foot: (close) => (
      <>
        <Button label="Camera" icon="photo" onPress={() => close('camera')} />
        <Button label="Gallery" icon="upload" onPress={() => close('gallery')} />
      </>
    ),
  })
  if (choice !== 'camera' && choice !== 'gallery') return choice
  const problem = (error: unknown) => `Photo nahi mili: ${errorText(error)}`
  const photo = await pickPhoto({ side: 320, quality: 70, camera: choice === 'camera', problem })
  if (photo && photo.bytes > 120_000) return void notice('Photo bohat bari hai, choti photo chunein', true)
  return photo?.url
}
