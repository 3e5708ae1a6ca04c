import { DayClosingScreen } from '#generalStore/closing/DayClosingScreen.tsx'
import { useEdition } from '#shell/Edition.ts'
import { MobileDayClosingScreen } from './MobileDayClosingScreen.tsx'
import { phoneClosings } from './mobileDay.ts'

/** One drawer has one closing: a store that sells phones as an add-on closes its day on its own page. */
export const PhoneClosingScreen = () =>
  useEdition().closings === phoneClosings ? <MobileDayClosingScreen /> : <DayClosingScreen />
