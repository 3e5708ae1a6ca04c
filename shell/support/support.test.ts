/*
 * Checks the limits of the relative time texts and the reading of malformed tickets.
 */
import { expect, test } from 'vitest'
import { supportRelativeTime } from './supportTexts.tsx'
import { readSupportTickets } from './supportTicket.ts'

/**
 * Months count from 0, so 1 is February; the times are local.
 */
const at = (day: number, hour: number, minute = 0) => new Date(2026, 1, day, hour, minute).getTime()

// A minute ahead and 59,999 ms ago both come out below one whole minute.
test.each([
  [0, ''],
  [at(14, 15) + 60_000, 'abhi'],
  [at(14, 15) - 59_999, 'abhi'],
  [at(14, 14, 1), '59 min pehle'],
  [at(14, 12), 'Aaj 12:00 PM'],
  [at(13, 0, 5), '13 Feb, 12:05 AM'],
])('%i', (time, text) => expect(supportRelativeTime(time, at(14, 15))).toBe(text))

// Entries that are no objects disappear, and the text id '3' becomes 0.
test('a ticket is read from whatever a server answers', () => {
  const empty = { id: 0, updated_at: 0, unread: 0, subject: '', cat: 'other', status: 'open', msgs: [] }
  expect(readSupportTickets('nonsense')).toEqual([])
  expect(readSupportTickets([7, { id: '3', subject: 5, msgs: [null, { body: 1, at: 'x' }] }])).toEqual([
    { ...empty, subject: '5', msgs: [{ who: 'user', name: '', body: '1', at: 0 }] },
  ])
})
