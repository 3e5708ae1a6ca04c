import type { BusinessType } from '../../core/kinds.ts'

/** What a business kind changes about the kit. Screens never ask for the kind to choose a look; it is all here. */
export interface KindTheme {
  kind?: BusinessType
  /** says where you are: menu mark, kind icon */
  main: string
  tint: string
  /** text on a white chip */
  chip: string
  /** header and main action, from left to right */
  gradient: [string, string]
  /** head of the digital receipt */
  receipt: [string, string]
  /** says what you can touch: focus, selection, switches */
  primary: string
  primaryText: string
  primaryTint: string
  /** background of the selected tab and of the empty picture */
  primaryContainer: string
  /** stands before every amount, with its blank */
  currency: string
  /** pixels */
  sideMenu: number
  topBar: number
  bottomBar: number
  /** buttons that may shrink show their icon alone on windows narrower than this */
  shrinkBelow: number
  dates: DatePatterns
  darkAllowed: boolean
  /** widest content in pixels; none uses the whole window */
  widthCap?: number
}

export interface DatePatterns {
  day: string
  dayTime: string
  short: string
  /** shown in an empty date field */
  hint: string
  /** what date fields offer */
  firstYear: number
  /** the year after which nothing is offered; counted from this year when below 100 */
  lastYear: number
  /** hour of a picked day; without one the old time of day stays */
  hour?: number
}

type Colours = [string, string, string, string, string, string, string, string, string, string, string]

// main, tint, chip text, gradient from and to, receipt from and to, primary, primary text, primary tint, container
const colours: Record<BusinessType, Colours> = {
  general: palette('#1B3F94 #E6ECFA #16357F #16357F #2459C4 #1B3F94 #0B6AA8 #0F62FE #0A4FD6 #F0F5FF #DBE1FF'),
  mobile: palette('#6A35D9 #EFE9FD #5226B0 #4C22A8 #7342E0 #5B2CC9 #9A2BB0 #0F62FE #0A4FD6 #F0F5FF #DBE1FF'),
  garments: palette('#C0186F #FCE8F2 #9B0F58 #930E53 #C72A78 #B0145F #C2304A #0F62FE #0A4FD6 #F0F5FF #DBE1FF'),
  easypaisa: palette('#0A7A3B #E2F5E9 #08602E #075C2C #0F8243 #08702F #0A7568 #0F62FE #0A4FD6 #F0F5FF #DBE1FF'),
  dinaro: palette('#C4281C #FDE9E6 #9E1D13 #961B12 #CB3A2A #B3211B #B54708 #0F62FE #0A4FD6 #F0F5FF #DBE1FF'),
  airvane: palette('#0072A3 #E2F2FA #005A82 #00547A #0A78AA #005F9E #0B7285 #0072A3 #005A82 #E2F2FA #C8E6FF'),
  inkvora: palette('#8B27A6 #F6E8FA #6E1C85 #66197C #9A37B5 #7A1F9C #B81E6E #8B27A6 #6E1C85 #F6E8FA #FCD6FF'),
  medical: palette('#00756C #DFF4F1 #005C55 #00564F #0B7B72 #006B63 #1E7038 #00756C #005C55 #DFF4F1 #9DF2E7'),
  hardware: palette('#A65000 #FDEEDF #843F00 #8C4300 #B05A08 #9A4A00 #8A5A00 #A65000 #843F00 #FDEEDF #FFDBC7'),
  autoparts: palette('#3A414D #ECEEF2 #2B313B #262C36 #4A5363 #2F3643 #9B2C1F #3A414D #2B313B #ECEEF2 #D4E3FF'),
  caravo: palette('#776000 #F8F0D4 #5C4A00 #584700 #7F6708 #0B5B45 #776000 #776000 #5C4A00 #F8F0D4 #FEE086'),
  computer: palette('#0F62FE #F0F5FF #0A4FD6 #0A49CC #0F62FE #0A4FD6 #4A3FD6 #0F62FE #0A4FD6 #F0F5FF #DBE1FF'),
  voltaq: palette('#0B5468 #E0F0F4 #084253 #083F50 #0F647B #0B5468 #3B4CA8 #0E6680 #084253 #E0F0F4 #BBE9FF'),
  distributor: palette('#7B2140 #F8E8ED #611831 #5C172F #8E2E50 #7B2140 #A34A12 #8A2A4C #611831 #F8E8ED #FFD9E1'),
}

function palette(list: string): Colours {
  return list.split(' ') as Colours
}

const slashDates: DatePatterns = {
  day: 'dd/MM/yyyy',
  dayTime: 'dd/MM/yyyy, hh:mm a',
  short: 'dd MMM',
  hint: 'dd/mm/yyyy',
  firstYear: 2020,
  lastYear: 2100,
}
const wordDates: DatePatterns = {
  day: 'd MMM yyyy',
  dayTime: 'd MMM yyyy, hh:mm a',
  short: 'd MMM',
  hint: 'dd/mm/yyyy',
  firstYear: 2020,
  lastYear: 2100,
}
const dashDates: DatePatterns = {
  day: 'dd-MM-yyyy',
  dayTime: 'dd-MM-yyyy, hh:mm a',
  short: 'dd MMM',
  hint: 'dd-mm-yyyy',
  firstYear: 2015,
  lastYear: 3,
}

type Measures = Pick<KindTheme, 'currency' | 'sideMenu' | 'topBar' | 'bottomBar' | 'shrinkBelow' | 'dates'>

const generalMeasures: Measures = {
  currency: 'Rs ',
  sideMenu: 214,
  topBar: 56,
  bottomBar: 70,
  shrinkBelow: 370,
  dates: slashDates,
}
const shopMeasures: Measures = {
  currency: 'Rs. ',
  sideMenu: 232,
  topBar: 62,
  bottomBar: 62,
  shrinkBelow: 370,
  dates: wordDates,
}

const measures: Partial<Record<BusinessType, Measures>> = {
  dinaro: { ...generalMeasures, sideMenu: 244, bottomBar: 66 },
  autoparts: shopMeasures,
  hardware: shopMeasures,
  medical: { ...shopMeasures, shrinkBelow: 480 },
  inkvora: { ...shopMeasures, shrinkBelow: 480 },
  airvane: {
    ...shopMeasures,
    sideMenu: 236,
    topBar: 64,
    bottomBar: 64,
    dates: { ...wordDates, firstYear: 2015, lastYear: 3, hour: 9 },
  },
  caravo: { ...shopMeasures, currency: 'PKR ', sideMenu: 264, bottomBar: 64, dates: dashDates },
}

/** Their own colour is their theme colour: always light, and they use the whole width of the window. */
const alwaysLight: BusinessType[] = [
  'airvane',
  'inkvora',
  'medical',
  'hardware',
  'voltaq',
  'distributor',
  'autoparts',
  'caravo',
]

/** The look of a kind; without one (signed out) the look of the start screens. */
export function themeFor(kind?: BusinessType): KindTheme {
  const [main, tint, chip, from, to, receiptFrom, receiptTo, primary, primaryText, primaryTint, primaryContainer] =
    colours[kind ?? 'computer']
  const light = kind !== undefined && alwaysLight.includes(kind)
  return {
    kind,
    main,
    tint,
    chip,
    gradient: [from, to],
    receipt: [receiptFrom, receiptTo],
    primary,
    primaryText,
    primaryTint,
    primaryContainer,
    ...((kind && measures[kind]) ?? generalMeasures),
    darkAllowed: !light,
    widthCap: light ? undefined : 1500,
  }
}
