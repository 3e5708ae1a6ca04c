import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { AppFrame } from '../frame/AppFrame.tsx'
import { openPage } from '../frame/openPage.ts'
import { Page } from '../frame/Page.tsx'
import { useLeaveQuestion } from '../frame/PageStack.tsx'
import { confirmDiscard } from '../overlays/confirm.tsx'
import { FormPage } from '../shapes/FormPage.tsx'
import { KitProvider } from '../theme/KitProvider.tsx'
import { EditionShell } from './EditionShell.tsx'
import { openTab, type Place } from './openTab.ts'

const noteUse = vi.fn()
const screen = (title: string) => (place: Place) => <Page title={`${title} ${place.id ?? ''}`.trim()}>{null}</Page>
const title = (name: string) => page.getByRole('heading', { level: 1, name, exact: true })

function Rates() {
  useLeaveQuestion(() => confirmDiscard())
  return <Page title="Rates">{null}</Page>
}

let saving = Promise.withResolvers<undefined>()
const goesToList = vi.fn(() => openTab('bills'))

const NewBill = () => (
  <FormPage title="New bill" isChanged saveLabel="Save" save={() => saving.promise} onSaved={goesToList}>
    {null}
  </FormPage>
)

let root: Root
beforeEach(async () => {
  await page.viewport(1200, 800)
  noteUse.mockClear()
  root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(
    <KitProvider kind="hardware" animations={false}>
      <AppFrame>
        <EditionShell
          tabs={[
            { key: 'dash', label: 'Dashboard', icon: 'dashboard' },
            { key: 'shade', label: 'Paint Shade', icon: 'paint_shade' },
            { key: 'bills', label: 'Bills', icon: 'sales_list' },
          ]}
          pages={{
            dash: screen('Home'),
            shade: screen('Shades'),
            bills: screen('All bills'),
            calc: screen('Calculator'),
            rates: () => <Rates />,
            bill: () => <NewBill />,
          }}
          switches={{
            isOn: (id) => id !== 'hardware.shade',
            labelFor: (id, label) => (id === 'hardware.bills' ? 'Sale Bills' : label),
            noteUse,
          }}
          head={() => null}
          foot={() => null}
          top={({ open }) =>
            open && (
              <button type="button" onClick={open}>
                Sections
              </button>
            )
          }
          folds
          bottom={{
            places: [
              { key: 'dash', label: 'Home', icon: 'home' },
              { key: 'menu', label: 'Menu', icon: 'menu' },
            ],
            main: { id: 'sale', icon: 'sale', label: 'Nayi Sale' },
          }}
        />
      </AppFrame>
    </KitProvider>,
  )
  await expect.element(title('Home')).toBeVisible()
})
afterEach(() => root.unmount())

test('a switched-off tool leaves the menu, its number goes to the next one, and its page says why', async () => {
  const menu = page.getByRole('navigation')
  await expect.element(menu.getByText('Sale Bills')).toBeVisible()
  await expect.element(menu.getByText('Paint Shade')).not.toBeInTheDocument()
  await userEvent.keyboard('{Alt>}2{/Alt}')
  await expect.element(title('All bills')).toBeVisible()
  openTab('shade')
  await expect.element(title('Tool band hai')).toBeVisible()
  // a use is noted once its page is drawn
  await expect.poll(() => noteUse.mock.calls.flat()).toEqual(['hardware.dash', 'hardware.bills', 'hardware.shade'])
})

test('a tab opens with its record, closes what lay over the old one, and back leads home', async () => {
  const opened = openPage(<Page title="Customer">{null}</Page>)
  await expect.element(title('Customer')).toBeVisible()
  await expect.element(page.getByText('Sale Bills')).toBeVisible()
  openTab('bills', undefined, '417')
  await expect.element(title('All bills 417')).toBeVisible()
  expect(await opened).toBeUndefined()
  history.back()
  await expect.element(title('Home')).toBeVisible()
})

test('what is typed into a page of the menu is asked about, also from a page that lies over it', async () => {
  openTab('rates')
  await expect.element(title('Rates')).toBeVisible()
  // its own row in the menu leaves nothing
  openTab('rates')
  void openPage(<Page title="Customer">{null}</Page>)
  await expect.element(title('Customer')).toBeVisible()
  await userEvent.keyboard('{Alt>}2{/Alt}')
  const question = page.getByRole('dialog')
  await userEvent.click(question.getByRole('button', { name: 'Wapas' }))
  await expect.element(title('Rates')).toBeVisible()
  history.back()
  await userEvent.click(question.getByRole('button', { name: 'Band karein' }))
  await expect.element(title('Home')).toBeVisible()
  openTab('bills')
  await expect.element(title('All bills')).toBeVisible()
})

test('a saved form leads to its list, but not who went elsewhere while it was being saved', async () => {
  for (const leaves of [false, true]) {
    goesToList.mockClear()
    saving = Promise.withResolvers()
    openTab('bill')
    await userEvent.click(page.getByRole('button', { name: 'Save' }))
    if (leaves) openTab('calc')
    await expect.element(title(leaves ? 'Calculator' : 'New bill')).toBeVisible()
    saving.resolve(undefined)
    if (!leaves) await expect.element(title('All bills')).toBeVisible()
    for (let turns = 0; turns < 20; turns++) await undefined
    expect(goesToList).toHaveBeenCalledTimes(leaves ? 0 : 1)
  }
})

test('on a phone the menu opens from the side and leads to a tab', async () => {
  await page.viewport(390, 800)
  await userEvent.click(page.getByText('Sections'))
  await userEvent.click(page.getByRole('dialog').getByText('Sale Bills'))
  await expect.element(title('All bills')).toBeVisible()
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
})

test('a phone marks "Menu" for a page without a place of its own', async () => {
  await page.viewport(390, 800)
  openTab('calc')
  await expect.element(title('Calculator')).toBeVisible()
  await expect.element(page.getByRole('button', { name: 'Menu' })).toHaveAttribute('aria-current', 'page')
  openTab('unknown')
  await expect.element(page.getByRole('button', { name: 'Home' })).toHaveAttribute('aria-current', 'page')
})
