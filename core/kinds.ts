/**
 * What a kind of business is called and what it can do.
 * Code below the editions reads these fields and never asks which kind it is.
 */
export interface Kind {
  longName: string
  shortName: string
  /** the window title */
  title: string
  /** the line under the shop's name on everything it prints */
  tagline: string
  emoji: string
  /** its card at sign-up; the name is `shortName` unless given */
  card: { name?: string; trades: string; features: readonly string[] }

  /** Its edition brings a whole shell. The other kinds work in the main shell. */
  ownShell: boolean
  /** The collections that hold its documents, as they are synced. */
  collections?: readonly `${string}_${string}`[]
  /**
   * Its owner has a password or PIN of his own. Gives what a new one writes into the settings document `set_main` of the
   * first collection, from the digest.
   */
  ownerLogin?: (digest: string) => Readonly<Record<string, string | boolean>>
  /** What belongs to that login besides, and stays when its password is renewed. */
  withOwnerLogin?: readonly string[]
  /** The main shell offers its desktop view. */
  hasDesktopView: boolean
  /** Its counter has charges, remarks, salesman, split payments, GST, retail prices and estimates. */
  hasFullCounter: boolean
  /** The shop chooses the fields of its product form, among them an item's own discount and minimum rate. */
  hasProductOptions: boolean
  /** It sells articles in sizes and colours, each of which is a product. */
  hasVariants: boolean
  /** It sets its own conditions for returns, prints them on bills and takes credit notes. */
  hasReturnPolicy: boolean
  /** It sells single units, each known by this sort of number. */
  unitNumber?: 'imei' | 'serial'
  /** the extra charges that checkout offers, where they differ from a store's */
  usualCharges?: readonly string[]

  /** printed at the foot of its bills */
  warrantyPolicy?: readonly string[]
  /** It issues several sorts of invoice, so a shared file is named after the document's title. */
  titleInFileName: boolean
  /** Its users read English unless they chose Roman Urdu. */
  speaksEnglish: boolean
  /** It has no files in `icons/biz/`, so the window shows the program's icon. */
  noPageIcon: boolean
  /** It has no file in `assets/images/flavor/`. */
  noPicture: boolean
}

const plain = {
  ownShell: false,
  hasDesktopView: false,
  hasFullCounter: false,
  hasProductOptions: false,
  hasVariants: false,
  hasReturnPolicy: false,
  titleInFileName: false,
  speaksEnglish: false,
  noPageIcon: false,
  noPicture: false,
}

const table = {
  general: {
    ...plain,
    longName: 'General Store',
    shortName: 'General Store',
    title: 'Tallivo General Store',
    tagline: 'General Store',
    emoji: '🛒',
    card: { trades: 'Kiryana • Super Store • Bakery', features: ['Barcode counter', 'Udhaar khata', 'Day closing'] },
    hasDesktopView: true,
    hasFullCounter: true,
    hasProductOptions: true,
  },
  mobile: {
    ...plain,
    longName: 'Mobile Shop',
    shortName: 'Mobile Shop',
    title: 'Tallivo Mobile Shop',
    tagline: 'Mobiles • Accessories',
    emoji: '📱',
    card: { trades: 'Mobiles • Accessories • Repairing', features: ['IMEI stock', 'Repair jobs', 'Qist aur warranty'] },
    hasDesktopView: true,
    unitNumber: 'imei',
    warrantyPolicy: [
      'Warranty sirf is bill aur dabbay ke sath hogi.',
      'Girne, tootne ya pani lagne par warranty nahi.',
      'Mobile check kar ke lein, baad mein wapsi nahi hogi.',
    ],
  },
  garments: {
    ...plain,
    longName: 'Garments / Kapra',
    shortName: 'Garments',
    title: 'Tallivo Garments & Shoes',
    tagline: 'Garments • Fashion',
    emoji: '👕',
    card: { trades: 'Kapre • Shoes • Boutique', features: ['Size aur color stock', 'Exchange bill', 'Price tags'] },
    hasDesktopView: true,
    hasFullCounter: true,
    hasVariants: true,
    hasReturnPolicy: true,
    usualCharges: ['Alteration', 'Stitching', 'Delivery', 'Packing'],
  },
  easypaisa: {
    ...plain,
    longName: 'EasyPaisa / JazzCash',
    shortName: 'EasyPaisa Shop',
    title: 'Tallivo EasyPaisa Point',
    tagline: 'Mobile Account • Bills • Load',
    emoji: '💸',
    card: {
      name: 'EasyPaisa / JazzCash Shop',
      trades: 'Sirf mobile account & bank payments',
      features: ['Har account ka balance', 'Charges khud', 'Daily closing'],
    },
    hasDesktopView: true,
  },
  dinaro: {
    ...plain,
    longName: 'Dinaro Restaurant',
    shortName: 'Dinaro',
    title: 'Dinaro',
    tagline: 'Restaurant • Fast Food',
    emoji: '🍔',
    card: {
      trades: 'Restaurant • Cafe • Fast Food',
      features: ['Tables aur QR order', 'Kitchen screen', 'Rider delivery'],
    },
    ownShell: true,
    collections: ['qd_cfg', 'qd_ord', 'qd_log'],
    ownerLogin: (adminPin) => ({ adminPin }),
  },
  airvane: {
    ...plain,
    longName: 'Airvane (Travel Agency)',
    shortName: 'Airvane',
    title: 'Airvane',
    tagline: 'Travel Agency • Air Tickets',
    emoji: '✈️',
    card: { trades: 'Travel Agency • Air Tickets', features: ['Ticket aur refund', 'Party ledger', 'Voucher PDF'] },
    ownShell: true,
    collections: ['zv_cfg', 'zv_tix', 'zv_log'],
    ownerLogin: (adminPass) => ({ adminPass }),
    titleInFileName: true,
    speaksEnglish: true,
  },
  inkvora: {
    ...plain,
    longName: 'Inkvora (Printing Press)',
    shortName: 'Inkvora',
    title: 'Inkvora',
    tagline: 'Flex • Panaflex • Printing',
    emoji: '🖨️',
    card: { trades: 'Printing Press • Flex • Panaflex', features: ['Sq ft ka rate', 'Design proof', 'Job board'] },
    ownShell: true,
    collections: ['xk_cfg', 'xk_ord', 'xk_log'],
    titleInFileName: true,
  },
  medical: {
    ...plain,
    longName: 'Medical Store (Pharmacy)',
    shortName: 'Medical Store',
    title: 'Tallivo Medical Store',
    tagline: 'Pharmacy • Medical Store',
    emoji: '💊',
    card: {
      trades: 'Pharmacy • Medical Store • Clinic',
      features: ['Batch aur expiry', 'Formula search', 'Mahana dawai'],
    },
    ownShell: true,
    collections: ['md_cfg', 'md_ord', 'md_log'],
    titleInFileName: true,
  },
  hardware: {
    ...plain,
    longName: 'Hardware & Paint Store',
    shortName: 'Hardware & Paint',
    title: 'Tallivo Hardware & Paint',
    tagline: 'Hardware • Paint • Sanitary',
    emoji: '🛠️',
    card: {
      trades: 'Hardware • Paint • Sanitary • Cement',
      features: ['Bori / kg / ft / gallon', 'Thekedar khata', 'Paint shade'],
    },
    ownShell: true,
    collections: ['hw_cfg', 'hw_ord', 'hw_log'],
    titleInFileName: true,
  },
  autoparts: {
    ...plain,
    longName: 'Auto Parts POS',
    shortName: 'Auto Parts',
    title: 'Tallivo Auto Parts',
    tagline: 'Car • Bike • Rickshaw • Truck parts',
    emoji: '🚗',
    card: { trades: 'Spare parts • Dealer • Retailer', features: ['Gari se part', 'Dealer orders', 'Bilty aur claim'] },
    ownShell: true,
    collections: ['ap_cfg', 'ap_ord', 'ap_log'],
    ownerLogin: (pin) => ({ pin, hideCost: true }),
    titleInFileName: true,
  },
  caravo: {
    ...plain,
    longName: 'Caravo (Umrah & Travel ERP)',
    shortName: 'Caravo',
    title: 'Tallivo Caravo',
    tagline: 'Umrah • Hajj • Air Tickets',
    emoji: '🕋',
    card: {
      trades: 'Umrah • Hajj • Tickets • Accounts',
      features: ['Umrah packages', 'Hotel vouchers', 'Poore accounts'],
    },
    ownShell: true,
    collections: ['jd_cfg', 'jd_ord', 'jd_log'],
    // The phone with the one-time codes may be lost as well.
    ownerLogin: (admin_pass) => ({ admin_pass, admin_tfa_on: false, admin_tfa_secret: '', admin_tfa_rc: '' }),
    withOwnerLogin: ['md_pass'],
    titleInFileName: true,
  },
  computer: {
    ...plain,
    longName: 'Computer Shop (Laptop / PC)',
    shortName: 'Computer Shop',
    title: 'Tallivo Computer Shop',
    tagline: 'Laptops • PC • Accessories',
    emoji: '💻',
    card: {
      trades: 'Laptop • PC • Parts • Repairing',
      features: ['Barcode counter', 'Parts ka stock', 'Udhaar khata'],
    },
    unitNumber: 'serial',
    warrantyPolicy: [
      'Warranty sirf is bill aur asal serial number par hogi.',
      'Jal jane, tootne ya pani lagne par warranty nahi.',
      'Apna data khud mehfooz rakhein, shop zimmedar nahi.',
    ],
    noPageIcon: true,
    noPicture: true,
  },
  voltaq: {
    ...plain,
    longName: 'Electric & Sanitary Store',
    shortName: 'Electric & Sanitary',
    title: 'Tallivo Electric & Sanitary',
    tagline: 'Electric • Sanitary • Wiring • Fittings',
    emoji: '🔌',
    card: {
      trades: 'Electric • Sanitary • Pipe • Fittings',
      features: ['Ft aur meter mein bikri', 'Mistri khata', 'Supplier khata'],
    },
    titleInFileName: true,
    noPicture: true,
  },
  distributor: {
    ...plain,
    longName: 'Distributor / Order Booker',
    shortName: 'Distributor',
    title: 'Tallivo Distributor',
    tagline: 'Wholesale • Distribution • Van Delivery',
    emoji: '🚚',
    card: {
      trades: 'Wholesale • Order Booker • Van Delivery',
      features: ['Wholesale rate', 'Udhaar aur wasooli', 'Supplier khata'],
    },
    noPageIcon: true,
    noPicture: true,
  },
} satisfies Record<string, Kind>

/** An account's kind of business, chosen once. The value is also its stored id. */
export type BusinessType = keyof typeof table

export const kinds: Readonly<Record<BusinessType, Kind>> = table

/** In the order in which every list shows them. */
export const businessTypes = Object.keys(table) as readonly BusinessType[]

/** The keys of a settings document that hold its owner's login, his password or PIN first; none for most kinds. */
export function ownerLoginKeys(collection: string): string[] {
  const kind = businessTypes.map((type) => kinds[type]).find(({ collections }) => collections?.[0] === collection)
  return [...Object.keys(kind?.ownerLogin?.('') ?? {}), ...(kind?.withOwnerLogin ?? [])]
}

/** The collections that only one kind uses. */
type KindCollection = Extract<(typeof table)[BusinessType], { collections: unknown }>['collections'][number]
export const kindCollections = businessTypes.flatMap((type) => kinds[type].collections ?? []) as KindCollection[]

/** The kind with this stored id; none for an empty or unknown one. */
export function readBusinessType(id: unknown): BusinessType | undefined {
  return businessTypes.find((type) => type === id)
}
