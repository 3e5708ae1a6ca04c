import { globSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { featureIcons } from './featureIcons.ts'
import { lineIcons } from './lineIcons.ts'

// An unknown key is drawn as the grid of `more`, so that a stored one never breaks a page; a mistyped one would hide.
test('every icon key written in a screen has a drawing', () => {
  const files = globSync('{kit,documents,lan,shell,editions,web}/**/*.{ts,tsx}', {
    exclude: ['**/samples/**', '**/*.test.*'],
  })
  const written = /\bicon(?:=|: )["'](\w+)["']|<(?:FeatureIcon|Glyph|Prop)\s+name="(\w+)"/g
  const unknown = files.flatMap((file) =>
    [...readFileSync(file, 'utf8').matchAll(written)]
      .map(([, field, name]) => field ?? name)
      .filter((key) => !Object.hasOwn(featureIcons, key) && !Object.hasOwn(lineIcons, key))
      .map((key) => `${key} in ${file}`),
  )
  expect(files.length).toBeGreaterThan(50)
  expect(unknown).toEqual([])
})
