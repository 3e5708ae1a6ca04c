/*
 * Shows each field of the kit in its forms, most of them bound to live state. Fields that share a
 * state move together: text typed under Customer also appears in Talash, Password and Tafseel, and
 * Discount and Cash Received hold the same amount. Fields with a fixed value, such as the empty
 * required ones, keep showing it, though what is typed there still goes to the shared text.
 */
import { useState } from 'react'
import { DateField } from '../../fields/DateField.tsx'
import { DateRangeBar } from '../../fields/DateRangeBar.tsx'
import { Dropdown } from '../../fields/Dropdown.tsx'
import { NumberField } from '../../fields/NumberField.tsx'
import { PhotoField } from '../../fields/PhotoField.tsx'
import { TextField } from '../../fields/TextField.tsx'
import { TimeField } from '../../fields/TimeField.tsx'
import { pickPhoto } from '../../files/pickPhoto.ts'
import { periodRange } from '../../formats/periodRange.ts'
import { Grid } from '../../layout/Grid.tsx'
import { Stack } from '../../layout/Stack.tsx'
import { Card } from '../../surfaces/Card.tsx'

export const title = 'Fields'
export const group = 'Fields'

const units = ['Pcs', 'kg', 'Darjan', 'Carton'].map((label) => ({ value: label, label }))

/**
 * Gives undefined when pickPhoto comes back with nothing, instead of failing on the missing url.
 */
const pickSample = async () => (await pickPhoto({ side: 320, quality: 70 }))?.url

export function Sample() {
  const [text, setText] = useState('Haji Saleem')
  // Kept as text, not as a number, as the number fields take it.
  const [amount, setAmount] = useState('8000')
  const [unit, setUnit] = useState('kg')
  // 14 February 2026, 9:25 local time, in milliseconds; months count from 0, so 1 is February. The
  // function form works it out once, on the first render.
  const [at, setAt] = useState(() => new Date(2026, 1, 14, 9, 25).getTime())
  // Empty text stands for no date, so the clearable field starts without one.
  const [day, setDay] = useState('')
  // Minutes since midnight: 9 × 60 + 25 = 565, which is 9:25.
  const [minutes, setMinutes] = useState(565)
  const [photo, setPhoto] = useState('')
  // The range of the month is worked out once and then belongs to the bar; later renders do not
  // set it back.
  const [range, setRange] = useState(() => periodRange('month'))
  return (
    <Card>
      <Stack gap={16}>
        <Grid columns={[1, 4]} gap={16}>
          <TextField label="Customer" icon="user" clearable value={text} onChange={setText} />
          <TextField label="Naam" required hint="Naam likhein" value="" onChange={setText} />
          <TextField label="Name" required hint="Name" error="Name likhein" value="" onChange={setText} />
          <TextField label="Bill #" disabled value="A1B-00420" onChange={setText} />
          <TextField label="Talash" busy value={text} onChange={setText} />
          <TextField label="Password" icon="lock" hidden value={text} onChange={setText} />
          <TextField label="Urdu naam" lang="ur" value="چینی" onChange={setText} help="Bill par chhapega" />
          <NumberField label="Discount" icon="percent" suffix="%" value={amount} onChange={setAmount} />
          <Dropdown label="Unit" choices={units} value={unit} onChange={setUnit} />
          <DateField label="Tareekh" value={at} onChange={setAt} />
          <DateField label="Expiry" clearable value={day} onChange={setDay} />
          <TimeField label="Waqt" value={minutes} onChange={setMinutes} />
          <PhotoField label="Photo" value={photo} onChange={setPhoto} pick={pickSample} />
        </Grid>
        <Grid columns={[1, 2]} gap={16}>
          <NumberField label="Cash Received" size="cash" prefix="Rs" value={amount} onChange={setAmount} />
          <TextField label="Tafseel" lines={3} value={text} onChange={setText} />
        </Grid>
        <DateRangeBar value={range} onChange={setRange} />
      </Stack>
    </Card>
  )
}
