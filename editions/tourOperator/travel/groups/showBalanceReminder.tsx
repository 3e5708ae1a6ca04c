import type { ShopController } from '#core/shop/ShopController.ts'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { displayDate } from '../../access/dates.ts'
import { openTourWhatsApp } from '../../papers/handOut.ts'
import { agencyDisplayName } from '../../papers/letterhead.ts'
import { groupMembers } from '../pilgrims/pilgrim.ts'
import { type Group, groupBalance, groupPaidAmount, groupPax } from './group.ts'

function reminderText(shop: ShopController, group: Group): string {
  const agency = agencyDisplayName(shop)
  const balance = money(groupBalance(shop, group))
  return `🕋 *${agency.toUpperCase()}* 🕋
*UMRAH BOOKING OUTSTANDING BALANCE REMINDER*

*Assalam-o-Alaikum!*
*Dear Group Leader:* ${group.leader}

Yeh aapse aapke registered group *${group.name}* ki outstanding payment ke silsilay me guzarish hai.

📋 *Group Summary:*
• *Group Name:* ${group.name}
• *Total Pilgrims:* ${groupPax(shop, group)} Pax
• *Departure Date:* ${displayDate(group.departure_date)}
• *Total Package Price:* ${money(group.sale_price)}
• *Amount Paid:* ${money(groupPaidAmount(shop, group))}
• *Outstanding Balance:* ${balance}

⚠️ *Important Request:*
Aapki booking ki raqam me se *${balance}* baqi (Outstanding) hain. Baraye meherbani is balance ki adaigi jald az jald mukammal farmayen taake hotel bookings, flights aur transport ka process timely mukammal ho sakay.

JazakAllah!
— ${agency}`
}

export const showBalanceReminder = (shop: ShopController, group: Group) =>
  openForm({
    title: 'WhatsApp Balance Alert',
    values: { phone: groupMembers(shop, group.uid).at(0)?.phone ?? '', text: reminderText(shop, group) },
    fields: (form) => (
      <>
        <TextField label="WhatsApp Number" keys="tel" hint="03001234567" {...bound(form, 'phone')} />
        <TextField label="Message" lines={14} {...bound(form, 'text')} />
      </>
    ),
    saveLabel: 'Send on WhatsApp',
    save: ({ phone, text }) => void openTourWhatsApp(text, phone),
  })
