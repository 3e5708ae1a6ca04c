import { useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { ShopController } from '#core/shop/ShopController.ts'
import { ShopContext } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { showInFrame } from '#kit/frame/showInFrame.tsx'
import { useLeftDraft } from './useLeftDraft.ts'

const noLines: string[] = []

function Bill() {
  const [draft, setDraft] = useState({ lines: noLines, note: 'new' })
  const { actions } = useLeftDraft('bill', draft, (left) => setDraft({ ...draft, ...left }))
  const line = draft.lines[0] ?? ''
  return (
    <>
      <TextField label="Line" value={line} onChange={(line) => setDraft({ lines: line ? [line] : [], note: '' })} />
      <p>{draft.note}</p>
      {actions.map(({ label, run }) => (
        <Button key={label} label={label} onPress={run} />
      ))}
    </>
  )
}

test('a bill that is being typed is back when its page was closed, for its own account only, and gone once it is empty', async () => {
  const stored = new Map<string, unknown>()
  const prefs = {
    get: (key: string) => stored.get(key),
    text: (key: string) => stored.get(key) ?? '',
    set: async (values: object) => {
      for (const [key, value] of Object.entries(values)) value ? stored.set(key, value) : stored.delete(key)
    },
  }
  const open = (email: string) =>
    showInFrame(
      <ShopContext value={{ prefs, profile: { email } } as unknown as ShopController}>
        <Bill />
      </ShopContext>,
    )
  const line = page.getByLabelText('Line')
  let close = open('a@shop.pk')
  await userEvent.fill(line, 'Chai 20')
  await expect.poll(() => stored.get('bill')).toContain('Chai 20')
  // the last letter, too, although he leaves at once
  await userEvent.fill(line, 'Chai 200')
  close()
  close = open('a@shop.pk')
  await expect.element(line).toHaveValue('Chai 200')
  await userEvent.click(page.getByRole('button', { name: 'Naya shuru karein' }))
  await expect.element(line).toHaveValue('')
  await expect.poll(() => stored.size).toBe(0)
  await userEvent.fill(line, 'Cheeni')
  await userEvent.click(page.getByRole('button', { name: 'Khali karein' }))
  await expect.element(line).toHaveValue('')
  await userEvent.click(page.getByRole('button', { name: 'Wapas lein' }))
  await expect.element(line).toHaveValue('Cheeni')
  await expect.poll(() => stored.size).toBe(1)
  close()
  close = open('b@shop.pk')
  await expect.element(line).toHaveValue('')
  close()
})
