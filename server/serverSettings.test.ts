import { expect, test } from 'vitest'
import { readSettings } from './serverSettings.ts'

const mail = { TALLIVO_MAIL_FROM: 'shop@shop.example', TALLIVO_ADDRESS: 'https://shop.example' }

test.each([
  [{ TALLIVO_PORT: '80a' }, /^TALLIVO_PORT /],
  [{ TALLIVO_PORT: '' }, /^TALLIVO_PORT is empty/],
  [{ TALLIVO_BEHIND_PROXY: 'yes' }, /^TALLIVO_BEHIND_PROXY /],
  [{ TALLIVO_ADDRESS: 'shop.example' }, /^TALLIVO_ADDRESS /],
  [{ TALLIVO_SMTP: 'smtps://ali:secret@mail.example' }, /also needs/],
  [{ ...mail, TALLIVO_SMTP: 'mail.example' }, /^TALLIVO_SMTP /],
  [{ ...mail, TALLIVO_SMTP: 'smtps://ali:1/secret@mail.example' }, /^TALLIVO_SMTP /],
  [{ ...mail, TALLIVO_SMTP: 'smtps://ali:1#secret@mail.example' }, /^TALLIVO_SMTP /],
])('%o is named in one line, without the password', (env, named) => {
  const problem = readSettings(env)
  expect(problem).toMatch(named)
  expect(problem).not.toMatch(/secret|\n/)
})

test('right settings are taken', () => {
  expect(
    readSettings({ ...mail, TALLIVO_PORT: '81', TALLIVO_SMTP: 'smtps://ali:se%23cret@mail.example' }),
  ).toMatchObject({
    port: 81,
    mail: { server: 'smtps://ali:se%23cret@mail.example', address: 'https://shop.example' },
  })
})
