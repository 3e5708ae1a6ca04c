import type { IconNode } from '@tabler/icons-react'
import { __iconNode as armchair } from '@tabler/icons-react/icons/IconArmchair'
import { __iconNode as armchair2 } from '@tabler/icons-react/icons/IconArmchair2'
import { __iconNode as arrowsRightLeft } from '@tabler/icons-react/icons/IconArrowsRightLeft'
import { __iconNode as barcode } from '@tabler/icons-react/icons/IconBarcode'
import { __iconNode as bed } from '@tabler/icons-react/icons/IconBed'
import { __iconNode as bolt } from '@tabler/icons-react/icons/IconBolt'
import { __iconNode as book } from '@tabler/icons-react/icons/IconBook'
import { __iconNode as brush } from '@tabler/icons-react/icons/IconBrush'
import { __iconNode as buildingBank } from '@tabler/icons-react/icons/IconBuildingBank'
import { __iconNode as buildingFactory2 } from '@tabler/icons-react/icons/IconBuildingFactory2'
import { __iconNode as buildingMosque } from '@tabler/icons-react/icons/IconBuildingMosque'
import { __iconNode as buildingStore } from '@tabler/icons-react/icons/IconBuildingStore'
import { __iconNode as buildingWarehouse } from '@tabler/icons-react/icons/IconBuildingWarehouse'
import { __iconNode as bulb } from '@tabler/icons-react/icons/IconBulb'
import { __iconNode as bus } from '@tabler/icons-react/icons/IconBus'
import { __iconNode as calculator } from '@tabler/icons-react/icons/IconCalculator'
import { __iconNode as calendarCheck } from '@tabler/icons-react/icons/IconCalendarCheck'
import { __iconNode as calendarRepeat } from '@tabler/icons-react/icons/IconCalendarRepeat'
import { __iconNode as car } from '@tabler/icons-react/icons/IconCar'
import { __iconNode as cashBanknote } from '@tabler/icons-react/icons/IconCashBanknote'
import { __iconNode as cashBanknoteMinus } from '@tabler/icons-react/icons/IconCashBanknoteMinus'
import { __iconNode as cashBanknoteMove } from '@tabler/icons-react/icons/IconCashBanknoteMove'
import { __iconNode as cashBanknotePlus } from '@tabler/icons-react/icons/IconCashBanknotePlus'
import { __iconNode as chartBar } from '@tabler/icons-react/icons/IconChartBar'
import { __iconNode as chefHat } from '@tabler/icons-react/icons/IconChefHat'
import { __iconNode as clipboardList } from '@tabler/icons-react/icons/IconClipboardList'
import { __iconNode as clockExclamation } from '@tabler/icons-react/icons/IconClockExclamation'
import { __iconNode as cloud } from '@tabler/icons-react/icons/IconCloud'
import { __iconNode as coins } from '@tabler/icons-react/icons/IconCoins'
import { __iconNode as colorSwatch } from '@tabler/icons-react/icons/IconColorSwatch'
import { __iconNode as databaseExport } from '@tabler/icons-react/icons/IconDatabaseExport'
import { __iconNode as deviceDesktopCog } from '@tabler/icons-react/icons/IconDeviceDesktopCog'
import { __iconNode as deviceLaptop } from '@tabler/icons-react/icons/IconDeviceLaptop'
import { __iconNode as deviceMobile } from '@tabler/icons-react/icons/IconDeviceMobile'
import { __iconNode as deviceMobileSearch } from '@tabler/icons-react/icons/IconDeviceMobileSearch'
import { __iconNode as deviceSim } from '@tabler/icons-react/icons/IconDeviceSim'
import { __iconNode as ePassport } from '@tabler/icons-react/icons/IconEPassport'
import { __iconNode as fileInvoice } from '@tabler/icons-react/icons/IconFileInvoice'
import { __iconNode as filePencil } from '@tabler/icons-react/icons/IconFilePencil'
import { __iconNode as filePlus } from '@tabler/icons-react/icons/IconFilePlus'
import { __iconNode as fileText } from '@tabler/icons-react/icons/IconFileText'
import { __iconNode as flask } from '@tabler/icons-react/icons/IconFlask'
import { __iconNode as folders } from '@tabler/icons-react/icons/IconFolders'
import { __iconNode as gasStation } from '@tabler/icons-react/icons/IconGasStation'
import { __iconNode as hammer } from '@tabler/icons-react/icons/IconHammer'
import { __iconNode as headphones } from '@tabler/icons-react/icons/IconHeadphones'
import { __iconNode as history } from '@tabler/icons-react/icons/IconHistory'
import { __iconNode as hourglassLow } from '@tabler/icons-react/icons/IconHourglassLow'
import { __iconNode as idBadge2 } from '@tabler/icons-react/icons/IconIdBadge2'
import { __iconNode as layoutDashboard } from '@tabler/icons-react/icons/IconLayoutDashboard'
import { __iconNode as layoutGrid } from '@tabler/icons-react/icons/IconLayoutGrid'
import { __iconNode as layoutKanban } from '@tabler/icons-react/icons/IconLayoutKanban'
import { __iconNode as listDetails } from '@tabler/icons-react/icons/IconListDetails'
import { __iconNode as luggage } from '@tabler/icons-react/icons/IconLuggage'
import { __iconNode as moneybagMinus } from '@tabler/icons-react/icons/IconMoneybagMinus'
import { __iconNode as moped } from '@tabler/icons-react/icons/IconMoped'
import { __iconNode as notebook } from '@tabler/icons-react/icons/IconNotebook'
import { __iconNode as nut } from '@tabler/icons-react/icons/IconNut'
import { __iconNode as parcel } from '@tabler/icons-react/icons/IconPackage'
import { __iconNode as packageImport } from '@tabler/icons-react/icons/IconPackageImport'
import { __iconNode as packages } from '@tabler/icons-react/icons/IconPackages'
import { __iconNode as paperBag } from '@tabler/icons-react/icons/IconPaperBag'
import { __iconNode as pill } from '@tabler/icons-react/icons/IconPill'
import { __iconNode as pills } from '@tabler/icons-react/icons/IconPills'
import { __iconNode as plane } from '@tabler/icons-react/icons/IconPlane'
import { __iconNode as planeDeparture } from '@tabler/icons-react/icons/IconPlaneDeparture'
import { __iconNode as plug } from '@tabler/icons-react/icons/IconPlug'
import { __iconNode as pray } from '@tabler/icons-react/icons/IconPray'
import { __iconNode as prescription } from '@tabler/icons-react/icons/IconPrescription'
import { __iconNode as printer } from '@tabler/icons-react/icons/IconPrinter'
import { __iconNode as qrcode } from '@tabler/icons-react/icons/IconQrcode'
import { __iconNode as receipt } from '@tabler/icons-react/icons/IconReceipt'
import { __iconNode as receiptRefund } from '@tabler/icons-react/icons/IconReceiptRefund'
import { __iconNode as receiptTax } from '@tabler/icons-react/icons/IconReceiptTax'
import { __iconNode as rosetteDiscount } from '@tabler/icons-react/icons/IconRosetteDiscount'
import { __iconNode as route } from '@tabler/icons-react/icons/IconRoute'
import { __iconNode as rubberStamp } from '@tabler/icons-react/icons/IconRubberStamp'
import { __iconNode as ruler2 } from '@tabler/icons-react/icons/IconRuler2'
import { __iconNode as scan } from '@tabler/icons-react/icons/IconScan'
import { __iconNode as settings } from '@tabler/icons-react/icons/IconSettings'
import { __iconNode as shirt } from '@tabler/icons-react/icons/IconShirt'
import { __iconNode as shoppingBagPlus } from '@tabler/icons-react/icons/IconShoppingBagPlus'
import { __iconNode as shoppingCart } from '@tabler/icons-react/icons/IconShoppingCart'
import { __iconNode as shovel } from '@tabler/icons-react/icons/IconShovel'
import { __iconNode as sitemap } from '@tabler/icons-react/icons/IconSitemap'
import { __iconNode as speakerphone } from '@tabler/icons-react/icons/IconSpeakerphone'
import { __iconNode as tags } from '@tabler/icons-react/icons/IconTags'
import { __iconNode as ticket } from '@tabler/icons-react/icons/IconTicket'
import { __iconNode as tool } from '@tabler/icons-react/icons/IconTool'
import { __iconNode as toolsKitchen2 } from '@tabler/icons-react/icons/IconToolsKitchen2'
import { __iconNode as trash } from '@tabler/icons-react/icons/IconTrash'
import { __iconNode as trendingUp } from '@tabler/icons-react/icons/IconTrendingUp'
import { __iconNode as trophy } from '@tabler/icons-react/icons/IconTrophy'
import { __iconNode as trowel } from '@tabler/icons-react/icons/IconTrowel'
import { __iconNode as truck } from '@tabler/icons-react/icons/IconTruck'
import { __iconNode as truckDelivery } from '@tabler/icons-react/icons/IconTruckDelivery'
import { __iconNode as userExclamation } from '@tabler/icons-react/icons/IconUserExclamation'
import { __iconNode as userShield } from '@tabler/icons-react/icons/IconUserShield'
import { __iconNode as userStar } from '@tabler/icons-react/icons/IconUserStar'
import { __iconNode as users } from '@tabler/icons-react/icons/IconUsers'
import { __iconNode as usersGroup } from '@tabler/icons-react/icons/IconUsersGroup'
import { __iconNode as wall } from '@tabler/icons-react/icons/IconWall'
import { __iconNode as wallet } from '@tabler/icons-react/icons/IconWallet'
import { __iconNode as wifi } from '@tabler/icons-react/icons/IconWifi'
import { __iconNode as world } from '@tabler/icons-react/icons/IconWorld'
import type { TileColour } from './tileColours.ts'

/** The coloured icons by key, for tiles, menu rows and alerts. */
export const featureIcons = {
  accessories: { drawing: headphones, colour: 'teal' },
  autoparts: { drawing: car, colour: 'red' },
  backup: { drawing: databaseExport, colour: 'cyan' },
  bank: { drawing: buildingBank, colour: 'blue' },
  barcode: { drawing: barcode, colour: 'slate' },
  bill: { drawing: bulb, colour: 'cyan' },
  bricks: { drawing: wall, colour: 'teal' },
  buy_balance: { drawing: shoppingBagPlus, colour: 'orange' },
  caravo: { drawing: buildingMosque, colour: 'green' },
  cash_in: { drawing: cashBanknotePlus, colour: 'green' },
  cash_out: { drawing: cashBanknoteMinus, colour: 'red' },
  categories: { drawing: folders, colour: 'slate' },
  closing: { drawing: calendarCheck, colour: 'violet' },
  cloud: { drawing: cloud, colour: 'cyan' },
  commission: { drawing: trendingUp, colour: 'green' },
  computer: { drawing: deviceLaptop, colour: 'violet' },
  customers: { drawing: users, colour: 'pink' },
  dashboard: { drawing: layoutDashboard, colour: 'blue' },
  delivery: { drawing: truckDelivery, colour: 'orange' },
  discount: { drawing: rosetteDiscount, colour: 'red' },
  distributor: { drawing: truck, colour: 'orange' },
  due_list: { drawing: notebook, colour: 'amber' },
  easypaisa: { drawing: cashBanknoteMove, colour: 'green' },
  ep_cashout: { drawing: cashBanknoteMinus, colour: 'red' },
  ep_charges: { drawing: tags, colour: 'orange' },
  ep_send: { drawing: cashBanknotePlus, colour: 'green' },
  expense: { drawing: moneybagMinus, colour: 'red' },
  expiry: { drawing: hourglassLow, colour: 'amber' },
  food: { drawing: toolsKitchen2, colour: 'orange' },
  hardware: { drawing: hammer, colour: 'amber' },
  imei_search: { drawing: deviceMobileSearch, colour: 'cyan' },
  ledger: { drawing: book, colour: 'violet' },
  load: { drawing: deviceSim, colour: 'cyan' },
  medical: { drawing: pill, colour: 'teal' },
  medicine_stock: { drawing: pills, colour: 'teal' },
  mistri: { drawing: plug, colour: 'amber' },
  paint_shade: { drawing: colorSwatch, colour: 'pink' },
  parties: { drawing: usersGroup, colour: 'pink' },
  phone: { drawing: deviceMobile, colour: 'cyan' },
  printer: { drawing: printer, colour: 'slate' },
  product: { drawing: parcel, colour: 'teal' },
  profit: { drawing: trendingUp, colour: 'green' },
  purchase: { drawing: packageImport, colour: 'orange' },
  purchase_list: { drawing: listDetails, colour: 'orange' },
  quotation: { drawing: fileText, colour: 'violet' },
  rate_board: { drawing: tags, colour: 'orange' },
  rates: { drawing: tags, colour: 'orange' },
  recovery: { drawing: notebook, colour: 'amber' },
  rental: { drawing: calendarRepeat, colour: 'teal' },
  repair: { drawing: tool, colour: 'orange' },
  reports: { drawing: chartBar, colour: 'violet' },
  return: { drawing: receiptRefund, colour: 'red' },
  sale: { drawing: shoppingCart, colour: 'blue' },
  sales_list: { drawing: receipt, colour: 'blue' },
  sell_balance: { drawing: wallet, colour: 'green' },
  service: { drawing: deviceDesktopCog, colour: 'cyan' },
  settings: { drawing: settings, colour: 'slate' },
  shirt: { drawing: shirt, colour: 'pink' },
  short_list: { drawing: clipboardList, colour: 'amber' },
  sim: { drawing: deviceSim, colour: 'cyan' },
  size: { drawing: ruler2, colour: 'pink' },
  stocks: { drawing: packages, colour: 'teal' },
  store: { drawing: buildingStore, colour: 'blue' },
  suppliers: { drawing: buildingFactory2, colour: 'orange' },
  thekedar: { drawing: trowel, colour: 'amber' },
  ticket: { drawing: plane, colour: 'cyan' },
  top: { drawing: trophy, colour: 'amber' },
  transactions: { drawing: receipt, colour: 'blue' },
  transfer: { drawing: arrowsRightLeft, colour: 'blue' },
  wallet_green: { drawing: wallet, colour: 'green' },
  warehouse: { drawing: buildingWarehouse, colour: 'teal' },
  warranty: { drawing: hourglassLow, colour: 'amber' },
  wifi: { drawing: wifi, colour: 'cyan' },
  agents: { drawing: userStar, colour: 'pink' },
  calculator: { drawing: calculator, colour: 'slate' },
  chart_accounts: { drawing: sitemap, colour: 'violet' },
  currency: { drawing: coins, colour: 'green' },
  design: { drawing: brush, colour: 'pink' },
  flights: { drawing: planeDeparture, colour: 'cyan' },
  formula: { drawing: flask, colour: 'violet' },
  fuel: { drawing: gasStation, colour: 'orange' },
  groups: { drawing: luggage, colour: 'violet' },
  hotel: { drawing: bed, colour: 'blue' },
  invoice: { drawing: fileInvoice, colour: 'blue' },
  jobs: { drawing: layoutKanban, colour: 'blue' },
  journal: { drawing: filePencil, colour: 'violet' },
  kitchen: { drawing: chefHat, colour: 'orange' },
  labour: { drawing: shovel, colour: 'orange' },
  limit: { drawing: userExclamation, colour: 'red' },
  log: { drawing: history, colour: 'slate' },
  more: { drawing: layoutGrid, colour: 'slate' },
  package_entry: { drawing: filePlus, colour: 'green' },
  parts: { drawing: nut, colour: 'teal' },
  passport: { drawing: ePassport, colour: 'cyan' },
  payments: { drawing: cashBanknote, colour: 'green' },
  pending: { drawing: clockExclamation, colour: 'amber' },
  pilgrims: { drawing: pray, colour: 'green' },
  prescription: { drawing: prescription, colour: 'teal' },
  qr: { drawing: qrcode, colour: 'slate' },
  quick: { drawing: bolt, colour: 'amber' },
  rider: { drawing: moped, colour: 'orange' },
  route: { drawing: route, colour: 'blue' },
  salary: { drawing: idBadge2, colour: 'pink' },
  scan: { drawing: scan, colour: 'blue' },
  seats: { drawing: armchair2, colour: 'blue' },
  social: { drawing: speakerphone, colour: 'pink' },
  staff: { drawing: userShield, colour: 'pink' },
  table: { drawing: armchair, colour: 'teal' },
  takeaway: { drawing: paperBag, colour: 'orange' },
  tax: { drawing: receiptTax, colour: 'slate' },
  transport: { drawing: bus, colour: 'orange' },
  trash: { drawing: trash, colour: 'slate' },
  visa: { drawing: rubberStamp, colour: 'violet' },
  voucher: { drawing: ticket, colour: 'orange' },
  web: { drawing: world, colour: 'cyan' },
} satisfies Record<string, { drawing: IconNode; colour: TileColour }>
