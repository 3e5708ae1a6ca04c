import type { BusinessType } from '#core/kinds.ts'
import type { FeatureIconKey } from '../icons/IconKey.ts'

/** What a business kind changes about the kit. Screens never ask for the kind to choose a look; it is all here. */
export interface KindTheme {
  kind?: BusinessType
  icon: FeatureIconKey
  /** says where you are: menu mark, kind icon */
  main: string
  tint: string
  /** text on a white chip */
  chip: string
  /** header and main action, from left to right */
  gradient: Gradient
  /** head of the digital receipt */
  receipt: Gradient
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

interface Gradient {
  from: string
  to: string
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
  /** who picks today means this moment, and not that hour; the day that was there keeps its own */
  todayIsNow?: boolean
  /** what the first and last day of a range are called, where it is not "Kab se" and "Kab tak" */
  range?: readonly [from: string, to: string]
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
  range: ['From', 'To'],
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

/** The program's blue for controls, which also works in dark mode. */
const blueControls = {
  primary: '#0F62FE',
  primaryText: '#0A4FD6',
  primaryTint: '#F0F5FF',
  primaryContainer: '#DBE1FF',
  darkAllowed: true,
  widthCap: 1500,
}

/** Kinds with controls in their own colour have no dark mode, and use the whole width of the window. */
const lightAndWide = { darkAllowed: false, widthCap: undefined }

const blue: KindTheme = {
  icon: 'computer',
  main: '#0F62FE',
  tint: '#F0F5FF',
  chip: '#0A4FD6',
  gradient: { from: '#0A49CC', to: '#0F62FE' },
  receipt: { from: '#0A4FD6', to: '#4A3FD6' },
  ...blueControls,
  ...generalMeasures,
}

const themes: Record<BusinessType, KindTheme> = {
  general: {
    icon: 'store',
    main: '#1B3F94',
    tint: '#E6ECFA',
    chip: '#16357F',
    gradient: { from: '#16357F', to: '#2459C4' },
    receipt: { from: '#1B3F94', to: '#0B6AA8' },
    ...blueControls,
    ...generalMeasures,
  },
  mobile: {
    icon: 'phone',
    main: '#6A35D9',
    tint: '#EFE9FD',
    chip: '#5226B0',
    gradient: { from: '#4C22A8', to: '#7342E0' },
    receipt: { from: '#5B2CC9', to: '#9A2BB0' },
    ...blueControls,
    ...generalMeasures,
  },
  garments: {
    icon: 'shirt',
    main: '#C0186F',
    tint: '#FCE8F2',
    chip: '#9B0F58',
    gradient: { from: '#930E53', to: '#C72A78' },
    receipt: { from: '#B0145F', to: '#C2304A' },
    ...blueControls,
    ...generalMeasures,
  },
  easypaisa: {
    icon: 'easypaisa',
    main: '#0A7A3B',
    tint: '#E2F5E9',
    chip: '#08602E',
    gradient: { from: '#075C2C', to: '#0F8243' },
    receipt: { from: '#08702F', to: '#0A7568' },
    ...blueControls,
    ...generalMeasures,
  },
  dinaro: {
    icon: 'food',
    main: '#C4281C',
    tint: '#FDE9E6',
    chip: '#9E1D13',
    gradient: { from: '#961B12', to: '#CB3A2A' },
    receipt: { from: '#B3211B', to: '#B54708' },
    ...blueControls,
    ...generalMeasures,
    sideMenu: 244,
    bottomBar: 66,
  },
  airvane: {
    icon: 'ticket',
    main: '#0072A3',
    tint: '#E2F2FA',
    chip: '#005A82',
    gradient: { from: '#00547A', to: '#0A78AA' },
    receipt: { from: '#005F9E', to: '#0B7285' },
    primary: '#0072A3',
    primaryText: '#005A82',
    primaryTint: '#E2F2FA',
    primaryContainer: '#C8E6FF',
    ...lightAndWide,
    ...shopMeasures,
    sideMenu: 236,
    topBar: 64,
    bottomBar: 64,
    dates: { ...wordDates, firstYear: 2015, lastYear: 3, hour: 9, range: ['Se din', 'Se tak'] },
  },
  inkvora: {
    icon: 'printer',
    main: '#8B27A6',
    tint: '#F6E8FA',
    chip: '#6E1C85',
    gradient: { from: '#66197C', to: '#9A37B5' },
    receipt: { from: '#7A1F9C', to: '#B81E6E' },
    primary: '#8B27A6',
    primaryText: '#6E1C85',
    primaryTint: '#F6E8FA',
    primaryContainer: '#FCD6FF',
    ...lightAndWide,
    ...shopMeasures,
    shrinkBelow: 480,
  },
  medical: {
    icon: 'medical',
    main: '#00756C',
    tint: '#DFF4F1',
    chip: '#005C55',
    gradient: { from: '#00564F', to: '#0B7B72' },
    receipt: { from: '#006B63', to: '#1E7038' },
    primary: '#00756C',
    primaryText: '#005C55',
    primaryTint: '#DFF4F1',
    primaryContainer: '#9DF2E7',
    ...lightAndWide,
    ...shopMeasures,
    shrinkBelow: 480,
  },
  hardware: {
    icon: 'hardware',
    main: '#A65000',
    tint: '#FDEEDF',
    chip: '#843F00',
    gradient: { from: '#8C4300', to: '#B05A08' },
    receipt: { from: '#9A4A00', to: '#8A5A00' },
    primary: '#A65000',
    primaryText: '#843F00',
    primaryTint: '#FDEEDF',
    primaryContainer: '#FFDBC7',
    ...lightAndWide,
    ...shopMeasures,
    // What was forgotten on an earlier day had moved before that evening's count. Today's may move after it.
    dates: { ...wordDates, hour: 12, todayIsNow: true },
  },
  autoparts: {
    icon: 'autoparts',
    main: '#3A414D',
    tint: '#ECEEF2',
    chip: '#2B313B',
    gradient: { from: '#262C36', to: '#4A5363' },
    receipt: { from: '#2F3643', to: '#9B2C1F' },
    primary: '#3A414D',
    primaryText: '#2B313B',
    primaryTint: '#ECEEF2',
    primaryContainer: '#D4E3FF',
    ...lightAndWide,
    ...shopMeasures,
  },
  caravo: {
    icon: 'caravo',
    main: '#776000',
    tint: '#F8F0D4',
    chip: '#5C4A00',
    gradient: { from: '#584700', to: '#7F6708' },
    receipt: { from: '#0B5B45', to: '#776000' },
    primary: '#776000',
    primaryText: '#5C4A00',
    primaryTint: '#F8F0D4',
    primaryContainer: '#FEE086',
    ...lightAndWide,
    ...shopMeasures,
    sideMenu: 264,
    bottomBar: 64,
    dates: dashDates,
  },
  computer: blue,
  voltaq: {
    icon: 'mistri',
    main: '#0B5468',
    tint: '#E0F0F4',
    chip: '#084253',
    gradient: { from: '#083F50', to: '#0F647B' },
    receipt: { from: '#0B5468', to: '#3B4CA8' },
    primary: '#0E6680',
    primaryText: '#084253',
    primaryTint: '#E0F0F4',
    primaryContainer: '#BBE9FF',
    ...lightAndWide,
    ...generalMeasures,
  },
  distributor: {
    icon: 'distributor',
    main: '#7B2140',
    tint: '#F8E8ED',
    chip: '#611831',
    gradient: { from: '#5C172F', to: '#8E2E50' },
    receipt: { from: '#7B2140', to: '#A34A12' },
    primary: '#8A2A4C',
    primaryText: '#611831',
    primaryTint: '#F8E8ED',
    primaryContainer: '#FFD9E1',
    ...lightAndWide,
    ...generalMeasures,
  },
}

/** The look of a kind; without one (signed out) the look of the start screens. */
export const themeFor = (kind?: BusinessType): KindTheme => ({ ...(kind ? themes[kind] : blue), kind })
