import { type BusinessType, kinds } from '../../core/kinds.ts'
import { InfoBox } from '../../kit/surfaces/InfoBox.tsx'

/** What the choice of a kind means, before it is made for good. */
export function KindPromise({ kind }: { kind: BusinessType | undefined }) {
  return (
    <InfoBox icon="lock">
      {kind ? (
        <>
          Is account par hamesha <b>{kinds[kind].longName}</b> khulega. Baad mein tabdeel nahi hoga.
        </>
      ) : (
        'Apna karobar chunein. Har karobar ka apna dashboard hai, aur ye aik hi dafa chuna jata hai.'
      )}
    </InfoBox>
  )
}
