/*
 * Runs axe over the rendered gallery and expects no serious or critical violation. Both tests go
 * through faults, which renders one gallery and returns a line of text for each failing element,
 * so that a failed comparison with [] prints what is wrong. The general kind is checked over all
 * samples, each look of a kind for contrast in one folder.
 */
import axe, { type RunOptions } from 'axe-core'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, expect, test } from 'vitest'
import { type BusinessType, businessTypes } from '#core/kinds.ts'
import { themeFor } from '../theme/KindTheme.ts'
import { Gallery } from './Gallery.tsx'

/**
 * Set by faults and unmounted after each test. There is one variable for all, so tests here have
 * to run one after another.
 */
let root: Root

afterEach(() => root.unmount())

async function faults(kind: BusinessType, dark: boolean, part: string, options: RunOptions): Promise<string[]> {
  root = createRoot(document.body.appendChild(document.createElement('div')))
  // a colour on its way to another would be measured half-way
  root.render(<Gallery kind={kind} dark={dark} part={part} animations={false} />)
  // The sections are not there yet when render returns, and axe would find no fault in an empty
  // page. A part asked for here needs at least three samples, or the wait fails.
  await expect.poll(() => document.querySelectorAll('main section').length).toBeGreaterThan(2)
  const { violations } = await axe.run(document.body, { resultTypes: ['violations'], ...options })
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .flatMap(({ id, nodes }) => nodes.map((node) => `${id}: ${node.html.slice(0, 200)} ${node.any[0]?.message ?? ''}`))
}

// a short label has its full text as its name, which this rule does not expect
const rules = { 'label-content-name-mismatch': { enabled: false } }

test.each([false, true])('every member can be read and used by all, dark: %s', async (dark) => {
  expect(await faults('general', dark, '', { rules })).toEqual([])
})

/**
 * A kind whose theme allows dark gives two looks, any other only the light one.
 */
const looks = businessTypes.flatMap((kind) =>
  (themeFor(kind).darkAllowed ? [false, true] : [false]).map((dark) => ({ kind, dark })),
)

test.each(looks)('the colours of a kind carry their texts: $kind, dark: $dark', async ({ kind, dark }) => {
  expect(await faults(kind, dark, 'Surfaces', { runOnly: ['color-contrast'] })).toEqual([])
})
