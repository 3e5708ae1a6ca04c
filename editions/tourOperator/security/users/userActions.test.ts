/*
 * Expects a change of role to ask about rights that were set by hand, and the answer to decide
 * whether they stay.
 */
import { expect, test, vi } from 'vitest'
import { confirm } from '#kit/overlays/confirm.tsx'
import { agencyStaffUsers } from '../../access/agencyUser.ts'
import { holdsRight } from '../../access/rights.ts'
import { pageOf, testAgency } from '../../testAgency.ts'
import { changeRole } from './userActions.ts'

// Nobody can answer a dialog here, so the table's answer is given by a mock.
vi.mock('#kit/overlays/confirm.tsx')

// Yes drops the rights set by hand, which closes the ledger to him; no keeps them, although the
// role changes all the same. Without such rights nothing is asked, which the undefined answer
// stands for.
test.each([
  [{ ledger: [true, true, true, true] }, true, false],
  [{ ledger: [true, true, true, true] }, false, true],
  [undefined, undefined, false],
])(
  'a manager with the rights %o becomes ticketing staff; asked and answered %s, he reads the ledger: %s',
  async (rights, answer, reads) => {
    const agency = testAgency()
    agency.do.addStaffUser('usr_sana', {
      name: 'Sana',
      email: 'sana@example.com',
      role: 'Branch Manager',
      pass: 'digest',
    })
    if (rights) agency.do.savePermissions('usr_sana', rights)
    const sana = () => agency.tx(agencyStaffUsers)[0]
    vi.mocked(confirm)
      .mockReset()
      .mockResolvedValue(answer === true)
    await changeRole(await pageOf(agency), sana(), 'Ticketing')
    expect(confirm).toHaveBeenCalledTimes(answer === undefined ? 0 : 1)
    expect([sana().role, holdsRight(sana(), 'ledger:v')]).toEqual(['Ticketing', reads])
  },
)
