import { expect, test } from 'vitest'
import { findRecords, rowMarked } from '#kit/formats/matchesSearch.ts'
import { chosenFirst } from './chosenFirst.ts'

const goods = { 'Paint Brush Cleaner': 'Paint', 'Enamel White': 'Paint', Brush: 'Tools', Taala: 'Tools' }

test.each([
  ['brush', ['Paint Brush Cleaner', 'Brush'], 'Brush'],
  ['bru', ['Paint Brush Cleaner', 'Brush'], 'Paint Brush Cleaner'],
  ['taala', ['Taala'], 'Taala'],
  ['', ['Paint Brush Cleaner', 'Enamel White'], undefined],
])('beside the category Paint "%s" finds %j, and Enter takes %s', (text, shown, taken) => {
  const texts = (name: string) => [name]
  const found = chosenFirst(text, 'Paint', '', (chosen) => {
    const names = Object.entries(goods).flatMap(([name, category]) => (!chosen || chosen === category ? name : []))
    return findRecords(names, text, texts)
  })
  expect([found, found[rowMarked(found, text, texts)]]).toEqual([shown, taken])
})
