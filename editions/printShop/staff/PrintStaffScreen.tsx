/*
 * Lists the staff as cards with the work each one has in hand, and edits them in a form. The
 * screen takes all open jobs and this month's deliveries from the khata once, and each card gets
 * the part whose staff field holds that member's uid. Pressing a card opens the form for that
 * member, pressing a job's chip opens the order, and the add action opens the same form without a
 * member.
 */
import { dotted } from '#core/formats/texts.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chip } from '#kit/buttons/Chip.tsx'
import { ChipGroup, Chips } from '#kit/buttons/Chips.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { namedChoices } from '#kit/fields/namedChoices.ts'
import { TextField } from '#kit/fields/TextField.tsx'
import { periodRange } from '#kit/formats/periodRange.ts'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { type PrintKhata, useKhata } from '../khata/PrintKhata.ts'
import { byDelivery } from '../orders/dueLabel.ts'
import { type PrintOrder, stateText } from '../orders/order.ts'
import { openOrder } from '../pages.tsx'
import { deleteRecord, saveRecord } from '../recordForms.ts'
import { type PrintStaff, staffMembers, staffRoles } from './staffMember.ts'

export function PrintStaffScreen() {
  const khata = useKhata()
  // Jobs and deliveries would be counted too low from a partly read khata, so nothing is shown
  // before it is loaded.
  if (!khata.loaded) return <LoadingPage title="Staff" />
  const members = khata.all(staffMembers)
  // Sorted once for the whole list. Filtering by member keeps the order, so each card shows its
  // jobs by delivery.
  const jobs = byDelivery(khata.jobsInHand())
  const finished = khata.deliveredIn(periodRange('month'))
  // One action in two places: the floating button and, while there is no staff, the button of the
  // empty state.
  const add: PageAction = { label: 'Naya staff', icon: 'add', kind: 'primary', run: () => editStaff(khata) }
  return (
    <Page title="Staff" subtitle={`${members.filter(({ active }) => active).length} log kaam par`} floating={add}>
      <Stack>
        <InfoBox>Order mein "Staff (kis ke paas)" chunein; yahan nazar aaye ga kis ke paas kitna kaam hai.</InfoBox>
        {members.length === 0 && (
          <EmptyState icon="staff" title="Koi staff nahi" action={<Button {...add} onPress={add.run} />} />
        )}
        <VirtualList
          form="cards"
          label="Staff"
          rows={members}
          rowKey={({ uid }) => uid}
          rowHeight={90}
          onOpen={(member) => editStaff(khata, member)}
        >
          {(member) => {
            // Used for both lists, so open and finished work are assigned by the same rule. Orders
            // without staff, or whose member was deleted, match no card and are not counted here.
            const isHis = ({ staff }: PrintOrder) => staff === member.uid
            return (
              <StaffCard
                khata={khata}
                member={member}
                jobs={jobs.filter(isHis)}
                finished={finished.filter(isHis).length}
              />
            )
          }}
        </VirtualList>
      </Stack>
    </Page>
  )
}

interface CardProps {
  khata: PrintKhata
  member: PrintStaff
  jobs: readonly PrintOrder[]
  /** delivered this month */
  finished: number
}

/**
 * The number counts every job but chips are made for the first six, so with 9 jobs the card says 9
 * and shows the six that come first by delivery. Inactive members stay in the list, marked after
 * the name and with a neutral avatar.
 */
function StaffCard({ khata, member: { name, role, phone, active }, jobs, finished }: CardProps) {
  return (
    <Card space="small">
      <Stack gap={8}>
        <Stack row>
          <Avatar name={name} size={38} tone={active ? 'kind' : 'neutral'} />
          <TwoLineText title={active ? name : `${name} (chutti)`} sub={dotted(role, phone)} />
          <Stack gap={0} align="end">
            <Text size="heading">{jobs.length} kaam</Text>
            <Text size="label">{finished} is mahine mukammal</Text>
          </Stack>
        </Stack>
        {jobs.length > 0 && (
          <ChipGroup label={`${name} ke kaam`}>
            {jobs.slice(0, 6).map((order) => (
              <Chip
                key={order.uid}
                label={dotted(khata.label(order), stateText(order))}
                onPress={() => openOrder(order)}
              />
            ))}
          </ChipGroup>
        )}
      </Stack>
    </Card>
  )
}

/**
 * Serves for adding and editing: without a member the title changes, the defaults apply and there
 * is no delete action. The delete question quotes the name the form was opened with, not what has
 * been typed since.
 */
function editStaff(khata: PrintKhata, member?: PrintStaff): Promise<unknown> {
  // A new member starts as the first role of staffRoles and active.
  const { name = '', phone = '', role = staffRoles[0], active = true } = member ?? {}
  return openForm({
    title: member ? 'Staff edit' : 'Naya staff',
    width: 440,
    values: { name, phone, role, active },
    // The inner role and active of the change handlers are the newly picked values and hide the
    // outer ones, which remain those from the opening of the form.
    fields: (form) => (
      <>
        <TextField label="Naam" required {...bound(form, 'name')} />
        <TextField label="Mobile" keys="tel" {...bound(form, 'phone')} />
        <Chips
          label="Kaam"
          choices={namedChoices(staffRoles, role)}
          value={form.values.role}
          onChange={(role) => form.set({ role })}
        />
        <Switch label="Kaam par hai" on={form.values.active} onChange={(active) => form.set({ active })} />
      </>
    ),
    // Gives either the promise of the save or, for a name that is blank after trimming, the
    // message to show; nothing is saved then. A name typed as " Ali " is stored as "Ali", and the
    // phone is trimmed likewise.
    save: (typed) =>
      typed.name.trim()
        ? saveRecord(khata, staffMembers, member, { ...typed, name: typed.name.trim(), phone: typed.phone.trim() })
        : 'Naam likhein',
    onDelete:
      member &&
      (() =>
        deleteRecord(khata, staffMembers, member.uid, {
          title: 'Staff delete?',
          text: `"${name}" list se hat jaye ga.`,
        })),
  })
}
