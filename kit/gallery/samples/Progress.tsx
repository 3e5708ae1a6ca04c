/*
 * Ties several progress controls to local state so they can be tried by hand. The slider writes
 * the level and the gauge reads it as a fraction, so 60 on the slider is 0.6 on the gauge.
 * Pressing the thumbnail flips its approved mark, and the step bar moves by its own state.
 */
import { useState } from 'react'
import { StepBar } from '../../buttons/StepBar.tsx'
import { Gauge } from '../../charts/Gauge.tsx'
import { Slider } from '../../fields/Slider.tsx'
import { Stack } from '../../layout/Stack.tsx'
import { Thumbnail } from '../../pictures/Thumbnail.tsx'
import { ZoomPhoto } from '../../pictures/ZoomPhoto.tsx'
import { Card } from '../../surfaces/Card.tsx'

export const title = 'StepBar with icons, Gauge, Slider, Thumbnail'
export const group = 'Surfaces'

/**
 * The icons given to the step bar are a separate list of the same length, so a new step needs an
 * icon at the same position.
 */
const steps = ['Design', 'Printing', 'Tayyar']

export function Sample() {
  const [step, setStep] = useState(1)
  const [level, setLevel] = useState(60)
  const [approved, setApproved] = useState(true)
  return (
    <Card>
      <Stack gap={16}>
        <StepBar label="Haal" steps={steps} icons={['design', 'printer', 'done']} step={step} onChange={setStep} />
        <Stack row>
          <Gauge part={level / 100} colour="00AEEF" />
          <Thumbnail source="" label="v1" approved={approved} onOpen={() => setApproved(!approved)} />
        </Stack>
        <ZoomPhoto source="" label="Parchi" />
        <Slider label="Cyan" value={level} onChange={setLevel} colour="00AEEF" />
      </Stack>
    </Card>
  )
}
