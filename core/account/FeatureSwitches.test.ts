import { expect, test } from 'vitest'
import { FeatureSwitches } from './FeatureSwitches.ts'

const answer = {
  sp: 2,
  f: { 'mobile.service': { on: false }, 'mobile.sale': { label: 'Bikri' }, bad: 'x' },
  modules: ['wallet', 5],
  extra: [{ key: 'help', label: 7, url: 'https://shop.example' }, { label: 'no key' }, 'x'],
}

test('the server switches entries off and names them; whatever it does not say stays as it is', () => {
  const switches = new FeatureSwitches().after(answer)
  expect(['mobile.service', 'mobile.sale', 'bad', 'other'].map((key) => switches.isOn(key))).toEqual([
    false,
    true,
    true,
    true,
  ])
  expect([switches.labelFor('mobile.sale', 'Sale'), switches.labelFor('bad', 'Usual')]).toEqual(['Bikri', 'Usual'])
  expect(switches).toMatchObject({ modules: ['wallet'], unreadReplies: 2 })
  expect(switches.extra).toEqual([{ key: 'help', label: '', type: '', url: 'https://shop.example', parent: '' }])
  expect(new FeatureSwitches(switches.installed).isOn('mobile.service')).toBe(false)
  expect(new FeatureSwitches('{damaged').isOn('mobile.service')).toBe(true)
})

test('only news makes another value, and the pages used are kept through it', () => {
  const first = new FeatureSwitches().after(answer)
  expect(first.after({ ...answer })).toBe(first)
  first.noteUse('mobile.sale')
  const next = first.after({ ...answer, sp: 3 })
  next.noteUse('mobile.sale')
  expect([next.takeUsed(), next.takeUsed()]).toEqual([['mobile.sale'], []])
})
