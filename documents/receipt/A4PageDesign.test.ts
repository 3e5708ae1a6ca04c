/*
 * Renders the page to static markup, which needs no DOM, and checks the joined contact line: the
 * left-to-right mark must stand between the Urdu address and the bullet.
 */
import { createElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { leftToRightMark } from '#core/formats/texts.ts'
import { testReceipt } from '../testReceipt.ts'
import { A4PageDesign } from './A4PageDesign.tsx'

test('behind an address in Urdu letters the phone number of the shop is not turned round', () => {
  const receipt = testReceipt(1, { address: 'مین بازار', phone: '0300-1234567' })
  const page = renderToStaticMarkup(createElement(A4PageDesign, { receipt }))
  expect(page).toContain(`مین بازار${leftToRightMark} • 0300-1234567`)
})
