/*
 * Shows the controls that choose, switch or count, all wired to live state. Several controls share
 * one value on purpose of comparison: a choice made in one is seen at once in the others. The
 * lists of choices stand outside the component, so they stay the same objects from render to
 * render.
 */
import { useState } from 'react'
import { Checkbox } from '../../buttons/Checkbox.tsx'
import { Chips } from '../../buttons/Chips.tsx'
import { Segmented } from '../../buttons/Segmented.tsx'
import { StepBar } from '../../buttons/StepBar.tsx'
import { Stepper } from '../../buttons/Stepper.tsx'
import { Switch } from '../../buttons/Switch.tsx'
import { Tabs } from '../../buttons/Tabs.tsx'
import { Stack } from '../../layout/Stack.tsx'
import { Card } from '../../surfaces/Card.tsx'

export const title = 'Chips, Segmented, Tabs, Switch, Checkbox, Stepper, StepBar'
export const group = 'Buttons'

/**
 * The label is also the value here, so the starting states 'Aaj' and 'Home' have to be spelled as
 * in these lists. The payment ways and bill states below have values of their own.
 */
const periods = ['Aaj', 'Hafta', 'Mahina', 'Saal', 'Sab'].map((label) => ({ value: label, label }))
const sections = ['Home', 'Sale', 'Stock', 'Khata'].map((label) => ({ value: label, label }))
const ways = [
  { value: 'cash', label: 'Cash', icon: 'wallet_green' },
  { value: 'credit', label: 'Udhaar', icon: 'due_list' },
  { value: 'card', label: 'Card', icon: 'card' },
  { value: 'online', label: 'Online', icon: 'bank' },
]
const states = [
  { value: 'all', label: 'All' },
  { value: 'pending', label: 'Pending (12)' },
  { value: 'paid', label: 'Paid' },
]

export function Sample() {
  // Shared by both Segmented bars and the plain Chips, which show the same choice in three forms.
  const [period, setPeriod] = useState('Aaj')
  const [section, setSection] = useState('Home')
  const [way, setWay] = useState('cash')
  const [state, setState] = useState('pending')
  // Shared by Wholesale Mode, the checkbox and Animations. Sounds shows the opposite: while this
  // is true it stands off, and turning it on hands over true, which is stored as false and turns
  // the others off. Band is fixed at off and disabled.
  const [on, setOn] = useState(true)
  // Starts with a fraction, so that the stepper is seen with a quantity that is not whole.
  const [quantity, setQuantity] = useState(2.5)
  const [step, setStep] = useState(1)
  return (
    <Card>
      <Stack gap={16}>
        <Segmented label="Muddat" choices={periods} value={period} onChange={setPeriod} />
        <Segmented label="Muddat" wide choices={periods} value={period} onChange={setPeriod} />
        <Chips label="Hissa" form="solid" choices={sections} value={section} onChange={setSection} />
        <Chips label="Muddat" choices={periods} value={period} onChange={setPeriod} />
        <Chips label="Payment Method" form="tile" oneLine choices={ways} value={way} onChange={setWay} />
        <Tabs label="Bills" choices={states} value={state} onChange={setState} />
        <StepBar
          label="Order"
          steps={['Packing', 'Bilty', 'Raste mein', 'Pohanch gaya']}
          step={step}
          onChange={setStep}
        />
        <Stack row wrap gap={24}>
          <Switch first label="Wholesale Mode" on={on} onChange={setOn} />
          <Switch first label="Sounds" on={!on} onChange={(next) => setOn(!next)} />
          <Switch first label="Band" on={false} disabled onChange={setOn} />
          <Checkbox label="Cheeni 5 kg" checked={on} onChange={setOn} />
          <Stepper label="Cheeni" value={quantity} onChange={setQuantity} />
        </Stack>
        <Switch label="Animations" detail="Khulte aur band hote hue" on={on} onChange={setOn} />
      </Stack>
    </Card>
  )
}
