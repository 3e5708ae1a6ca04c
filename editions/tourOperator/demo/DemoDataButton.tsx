/*
 * Offers the sample agency on screen while the books have no pilgrim and no group, and loads it
 * after a confirmation.
 */
import { accepted } from '#core/database/refusal.ts'
import { confirmDemo } from '#editions/shared/settings/confirmDemo.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { useAgency } from '../access/agency.ts'
import { groups } from '../travel/groups/group.ts'
import { pilgrims } from '../travel/pilgrims/pilgrim.ts'
import { demoAgencyName, mayLoadDemoData } from './demo.ts'

/** Nothing once the agency has a pilgrim or a group. */
export function DemoDataButton() {
  const { shop, docs, calls } = useAgency()
  // Both families must be loaded before the emptiness test counts, since rows still being read
  // could look like an empty agency. The operation repeats the test when it runs.
  if (!docs.of(groups).loaded || !docs.of(pilgrims).loaded || !mayLoadDemoData(shop)) return null
  async function load() {
    const text = `${demoAgencyName} ki misal: mutamers, groups, packages, vouchers, tickets, suppliers, forex aur ledger ban jayenge.`
    if (!(await confirmDemo(text))) return
    accepted(await calls.loadTourDemoData())
    notice('✅ Demo data ban gaya.')
  }
  return <Button label="✨ Demo data" onPress={load} />
}
