import { expect, test } from 'vitest'
import { fileName } from './saveFile.ts'

test.each([
  ['Sales_This_Month_17.csv', 'Sales_This_Month_17.csv'],
  ['../../etc/passwd', 'etc-passwd'],
  ['Haji: "Ali" <a|b>?*.pdf', 'Haji- -Ali- -a-b-.pdf'],
  ['..\\..\\win.ini', 'win.ini'],
  [' آٹا\u202e\u0000 بل.xlsx ', 'آٹا- بل.xlsx'],
  ['...', 'Tallivo'],
  [`${'ے'.repeat(300)}.png`, `${'ے'.repeat(120)}.png`],
])('%j is saved as %j', (wanted, name) => expect(fileName(wanted)).toBe(name))
