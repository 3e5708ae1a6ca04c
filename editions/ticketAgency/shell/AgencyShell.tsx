/*
 * Settles the company's language, lets StaffGate choose between the login screen and the frame,
 * and then lays out the frame for the user who came through. The language is set while AgencyShell
 * renders, because the frame's labels are worked out during the same pass. Frame then gathers that
 * user's rights, the company details and the count of pending tickets from the shop, and hands
 * them to KindShell as menus, places and captions. Rights shape the result in several spots: the
 * profit row, the third place, the recent activity and the hasRight check all depend on who is at
 * work.
 */
import { useCallback, useDeferredValue, useEffect } from 'react'
import { present } from '#core/formats/present.ts'
import { isEnglish, setEnglish } from '#core/formats/say.ts'
import { dotted } from '#core/formats/texts.ts'
import { useNumberPlace } from '#core/shop/useNumberPlace.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { useSettings } from '#editions/shared/settings/useSettings.tsx'
import { KindShell } from '#editions/shared/shell/KindShell.tsx'
import { StaffGate } from '#editions/shared/staff/StaffGate.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { UserButton } from '#kit/menus/UserButton.tsx'
import { formShortcuts } from '#kit/overlays/openForm.tsx'
import { searchShortcuts } from '#kit/shells/EditionTopBar.tsx'
import { Text } from '#kit/typography/Text.tsx'
import type { MenuRow } from '#shell/menu/OwnShell.tsx'
import { programVersion } from '#shell/programVersion.ts'
import { ActivityToasts, RecentActivity } from '../activity/othersActivity.tsx'
import { accessOf, companyOf } from '../agency.ts'
import { agencyAlerts } from '../dashboard/alerts.ts'
import { ledgerOf } from '../ledger/AgencyLedger.ts'
import { agencyEntries as entries, inLanguage } from '../menu.tsx'
import { agencyProfile, speaksEnglish } from '../settings/profile.ts'
import {
  type AgencyUser,
  agencyStaff,
  allRights,
  can,
  canSeeProfit,
  type Right,
  roleLabels,
} from '../staff/agencyUser.ts'
import { openUserMenu, StaffLoginScreen } from '../staff/login.tsx'
import { AgencyTopBar } from './AgencyTopBar.tsx'
import { agencySearch } from './search.tsx'

/** The air-ticket agency: in the company's language, behind its staff login. */
export function AgencyShell() {
  const profile = useSettings(agencyProfile)
  const english = speaksEnglish(profile)
  // Set before the children draw, and again after each clean-up.
  setEnglish(english)
  // When the language changes to English, the old effect's clean-up runs after the render and puts
  // the flag back to false, so the effect has to set it once more. The clean-up also leaves the
  // flag off when the shell goes away.
  useEffect(() => {
    setEnglish(english)
    return () => setEnglish(false)
  }, [english])
  // Joins the answer about profit and the ten answers about rights into one string, such as
  // "true,false,true,…". The order is fixed, so two strings are equal exactly when all eleven
  // answers are, and a change of profile or permissions shows up as a different string.
  const access = (user: AgencyUser) =>
    [canSeeProfit(user, profile), ...allRights.map((right) => can(user, right))].join()
  return (
    <StaffGate staff={agencyStaff} login={<StaffLoginScreen />} access={access}>
      {(user) => <Frame user={user} />}
    </StaffGate>
  )
}

/**
 * Kept outside the component so that the array is the same object on every render.
 */
const shortcuts = [searchShortcuts, formShortcuts]
/**
 * The side menu below has no row for these three keys, but it has one for reports.
 */
const shownUnder = { pending: 'reports', payables: 'reports', outstanding: 'reports' }

function Frame({ user }: { user: AgencyUser }) {
  const shop = useShopController()
  useNumberPlace()
  const { seesProfit } = accessOf(shop)
  const company = companyOf(shop)
  // A saved ticket is shown first, and the badge follows.
  const ledger = useDeferredValue(useShop(ledgerOf))
  // While the ledger is still loading the count is 0, and `|| undefined` in the menu turns 0 into
  // no badge at all.
  const pendingCount = ledger.loaded ? ledger.pendingTickets().length : 0
  // The cast is for the type checker alone. A name without an entry in perms comes out as false
  // for anybody but an MD, apart from the refund rule in can.
  const hasRight = useCallback((right: string) => can(user, right as Right), [user])
  const role = roleLabels[user.role]
  // An MD who has entered no name is called "MD / Admin", the same as his role, so the detail then
  // shows his username instead of repeating the words.
  const person = {
    name: user.name,
    detail: user.name === role ? `@${user.username}` : role,
    onOpen: () => openUserMenu(shop),
  }
  // A false row, as for a user who may not see profit, is dropped here, before inLanguage is
  // mapped over the rows.
  const sideMenu = present<MenuRow>(
    entries.dash,
    entries.new,
    { ...entries.tickets, badge: pendingCount || undefined },
    entries.agents,
    entries.suppliers,
    entries.customers,
    entries.payments,
    entries.expenses,
    seesProfit && entries.profit,
    entries.reports,
    entries.log,
    entries.settings,
  )
  // The third place goes to agents for a user without the payments right. The second line takes
  // what follows the last comma of the address: "12 Mall Road, Lahore" gives "Lahore", and an
  // address without a comma is used whole.
  return (
    <>
      <KindShell
        entries={entries}
        home={entries.dash}
        sideMenu={sideMenu.map(inLanguage)}
        shownUnder={shownUnder}
        places={[
          { ...entries.dash, label: 'Home' },
          entries.tickets,
          can(user, 'payments') ? entries.payments : entries.agents,
        ]}
        main={inLanguage(entries.new)}
        moreTiles={[entries.buy, entries.receive, entries.pay, entries.pending].map(inLanguage)}
        menuLook={{
          subtitle: dotted(user.name !== role && user.name, role),
          forms: ['Shortcuts', 'All'],
          foot: `Tallivo Airvane v${programVersion}`,
        }}
        letterhead={company}
        secondLine={dotted(company.address.split(',').at(-1)?.trim(), company.licence)}
        person={person}
        foot={({ collapsed }) => (
          <Stack gap={0}>
            <UserButton {...person} detail={collapsed ? undefined : person.detail} />
            {!collapsed && (
              <Text size="label" align="center">
                Tallivo v{programVersion}
              </Text>
            )}
          </Stack>
        )}
        top={() => <AgencyTopBar userName={user.name} />}
        hasPhoneBar
        search={agencySearch}
        alerts={agencyAlerts}
        underAlerts={can(user, 'log') && <RecentActivity userId={user.id} />}
        hasRight={hasRight}
        shortcuts={shortcuts}
        english={isEnglish()}
      />
      <ActivityToasts user={user} />
    </>
  )
}
