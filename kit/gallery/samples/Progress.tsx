import { useState } from 'react'
import { Slider } from '../../fields/Slider.tsx'
import { Card } from '../../surfaces/Card.tsx'
import { Gauge } from '../../surfaces/Gauge.tsx'
import { Stack } from '../../surfaces/Stack.tsx'
import { Steps } from '../../surfaces/Steps.tsx'
import { Thumbnail } from '../../surfaces/Thumbnail.tsx'

export const title = 'Steps, Gauge, Slider, Thumbnail'
export const group = 'Surfaces'

const steps = [
  { value: 1, label: 'Design', icon: 'design' },
  { value: 2, label: 'Printing', icon: 'printer' },
  { value: 3, label: 'Tayyar', icon: 'done' },
]

export function Sample() {
  const [step, setStep] = useState(2)
  const [level, setLevel] = useState(60)
  const [approved, setApproved] = useState(true)
  return (
    <Card>
      <Stack gap={16}>
        <Steps label="Haal" steps={steps} value={step} onChange={setStep} />
        <Stack row>
          <Gauge part={level / 100} colour="00AEEF" />
          <Thumbnail source="" label="v1" approved={approved} onOpen={() => setApproved(!approved)} />
        </Stack>
        <Slider label="Cyan" value={level} onChange={setLevel} colour="00AEEF" />
      </Stack>
    </Card>
  )
}
