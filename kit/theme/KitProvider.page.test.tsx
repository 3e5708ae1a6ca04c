/*
 * Mounts the provider in a real page and reads back title, scheme and a written amount as one root
 * passes from kind to kind, so values left over from the previous kind would show. A second test
 * recomputes each kind's container colour from its `primary`, so the two must change together.
 */
import { argbFromHex, Hct, hexFromArgb, SchemeTonalSpot } from '@material/material-color-utilities'
import { createRoot } from 'react-dom/client'
import { expect, test } from 'vitest'
import { businessTypes } from '#core/kinds.ts'
import { money } from '../formats/money.ts'
import { themeFor } from './KindTheme.ts'
import { KitProvider } from './KitProvider.tsx'

const Price = () => <output>{money(1150)}</output>

test('the page takes title, colours and currency of the kind, and dark only where the kind allows it', async () => {
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  const page = document.documentElement
  const show = (kind?: 'dinaro' | 'medical', currency?: string) =>
    root.render(
      <KitProvider kind={kind} dark currency={currency}>
        <Price />
      </KitProvider>,
    )
  // Polled because `root.render` returns before the page is drawn.
  const seen = () => [document.title, page.dataset.scheme, document.querySelector('output')?.textContent]

  show('dinaro')
  await expect.poll(seen).toEqual(['Dinaro', 'dark', 'Rs 1,150'])
  show('medical')
  await expect.poll(seen).toEqual(['Tallivo Medical Store', 'light', 'Rs. 1,150'])
  // Needs no poll: `applyToDocument` sets the variables before the title already seen.
  expect(getComputedStyle(page).getPropertyValue('--primary')).toBe('#00756C')
  // The provider adds the blank: `PKR` becomes `PKR `.
  show(undefined, 'PKR')
  await expect.poll(seen).toEqual(['Tallivo', 'dark', 'PKR 1,150'])
  root.unmount()
})

test.each(businessTypes)('the container colour of %s belongs to the scheme of its theme colour', (kind) => {
  const { primary, primaryContainer } = themeFor(kind)
  // Light scheme, standard contrast.
  const scheme = new SchemeTonalSpot(Hct.fromInt(argbFromHex(primary)), false, 0)
  // `hexFromArgb` writes lower case, the themes upper.
  expect(primaryContainer.toLowerCase()).toBe(hexFromArgb(scheme.primaryContainer))
})
