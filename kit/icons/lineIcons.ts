import type { IconNode } from '@tabler/icons-react'
import { __iconNode as adjustments } from '@tabler/icons-react/icons/IconAdjustments'
import { __iconNode as alertCircle } from '@tabler/icons-react/icons/IconAlertCircle'
import { __iconNode as alertTriangle } from '@tabler/icons-react/icons/IconAlertTriangle'
import { __iconNode as alignLeft } from '@tabler/icons-react/icons/IconAlignLeft'
import { __iconNode as arrowBackUp } from '@tabler/icons-react/icons/IconArrowBackUp'
import { __iconNode as arrowDown } from '@tabler/icons-react/icons/IconArrowDown'
import { __iconNode as arrowDownLeft } from '@tabler/icons-react/icons/IconArrowDownLeft'
import { __iconNode as arrowLeft } from '@tabler/icons-react/icons/IconArrowLeft'
import { __iconNode as arrowRight } from '@tabler/icons-react/icons/IconArrowRight'
import { __iconNode as arrowUp } from '@tabler/icons-react/icons/IconArrowUp'
import { __iconNode as arrowUpRight } from '@tabler/icons-react/icons/IconArrowUpRight'
import { __iconNode as auth2fa } from '@tabler/icons-react/icons/IconAuth2fa'
import { __iconNode as ban } from '@tabler/icons-react/icons/IconBan'
import { __iconNode as bath } from '@tabler/icons-react/icons/IconBath'
import { __iconNode as batteryAutomotive } from '@tabler/icons-react/icons/IconBatteryAutomotive'
import { __iconNode as bell } from '@tabler/icons-react/icons/IconBell'
import { __iconNode as borderAll } from '@tabler/icons-react/icons/IconBorderAll'
import { __iconNode as brandWhatsapp } from '@tabler/icons-react/icons/IconBrandWhatsapp'
import { __iconNode as bucket } from '@tabler/icons-react/icons/IconBucket'
import { __iconNode as calendar } from '@tabler/icons-react/icons/IconCalendar'
import { __iconNode as carrot } from '@tabler/icons-react/icons/IconCarrot'
import { __iconNode as carSuspension } from '@tabler/icons-react/icons/IconCarSuspension'
import { __iconNode as certificate } from '@tabler/icons-react/icons/IconCertificate'
import { __iconNode as check } from '@tabler/icons-react/icons/IconCheck'
import { __iconNode as chevronDown } from '@tabler/icons-react/icons/IconChevronDown'
import { __iconNode as chevronRight } from '@tabler/icons-react/icons/IconChevronRight'
import { __iconNode as circleCheck } from '@tabler/icons-react/icons/IconCircleCheck'
import { __iconNode as circleX } from '@tabler/icons-react/icons/IconCircleX'
import { __iconNode as clearAll } from '@tabler/icons-react/icons/IconClearAll'
import { __iconNode as clock } from '@tabler/icons-react/icons/IconClock'
import { __iconNode as cloudCheck } from '@tabler/icons-react/icons/IconCloudCheck'
import { __iconNode as cloudUp } from '@tabler/icons-react/icons/IconCloudUp'
import { __iconNode as cloudX } from '@tabler/icons-react/icons/IconCloudX'
import { __iconNode as coffee } from '@tabler/icons-react/icons/IconCoffee'
import { __iconNode as copy } from '@tabler/icons-react/icons/IconCopy'
import { __iconNode as cornerDownLeft } from '@tabler/icons-react/icons/IconCornerDownLeft'
import { __iconNode as creditCard } from '@tabler/icons-react/icons/IconCreditCard'
import { __iconNode as crown } from '@tabler/icons-react/icons/IconCrown'
import { __iconNode as deviceFloppy } from '@tabler/icons-react/icons/IconDeviceFloppy'
import { __iconNode as devices } from '@tabler/icons-react/icons/IconDevices'
import { __iconNode as disc } from '@tabler/icons-react/icons/IconDisc'
import { __iconNode as dots } from '@tabler/icons-react/icons/IconDots'
import { __iconNode as dotsVertical } from '@tabler/icons-react/icons/IconDotsVertical'
import { __iconNode as download } from '@tabler/icons-react/icons/IconDownload'
import { __iconNode as droplet } from '@tabler/icons-react/icons/IconDroplet'
import { __iconNode as engine } from '@tabler/icons-react/icons/IconEngine'
import { __iconNode as externalLink } from '@tabler/icons-react/icons/IconExternalLink'
import { __iconNode as eye } from '@tabler/icons-react/icons/IconEye'
import { __iconNode as eyeOff } from '@tabler/icons-react/icons/IconEyeOff'
import { __iconNode as file } from '@tabler/icons-react/icons/IconFile'
import { __iconNode as fileSpreadsheet } from '@tabler/icons-react/icons/IconFileSpreadsheet'
import { __iconNode as fileTypePdf } from '@tabler/icons-react/icons/IconFileTypePdf'
import { __iconNode as filter } from '@tabler/icons-react/icons/IconFilter'
import { __iconNode as fingerprint } from '@tabler/icons-react/icons/IconFingerprint'
import { __iconNode as flag3 } from '@tabler/icons-react/icons/IconFlag3'
import { __iconNode as flame } from '@tabler/icons-react/icons/IconFlame'
import { __iconNode as gift } from '@tabler/icons-react/icons/IconGift'
import { __iconNode as grid4x4 } from '@tabler/icons-react/icons/IconGrid4x4'
import { __iconNode as hash } from '@tabler/icons-react/icons/IconHash'
import { __iconNode as headset } from '@tabler/icons-react/icons/IconHeadset'
import { __iconNode as home } from '@tabler/icons-react/icons/IconHome'
import { __iconNode as infoCircle } from '@tabler/icons-react/icons/IconInfoCircle'
import { __iconNode as keyboard } from '@tabler/icons-react/icons/IconKeyboard'
import { __iconNode as language } from '@tabler/icons-react/icons/IconLanguage'
import { __iconNode as layoutSidebarLeftExpand } from '@tabler/icons-react/icons/IconLayoutSidebarLeftExpand'
import { __iconNode as link } from '@tabler/icons-react/icons/IconLink'
import { __iconNode as lock } from '@tabler/icons-react/icons/IconLock'
import { __iconNode as lockOpen } from '@tabler/icons-react/icons/IconLockOpen'
import { __iconNode as lockX } from '@tabler/icons-react/icons/IconLockX'
import { __iconNode as login2 } from '@tabler/icons-react/icons/IconLogin2'
import { __iconNode as logout } from '@tabler/icons-react/icons/IconLogout'
import { __iconNode as mail } from '@tabler/icons-react/icons/IconMail'
import { __iconNode as mailCheck } from '@tabler/icons-react/icons/IconMailCheck'
import { __iconNode as mapPin } from '@tabler/icons-react/icons/IconMapPin'
import { __iconNode as menu2 } from '@tabler/icons-react/icons/IconMenu2'
import { __iconNode as messageCircle } from '@tabler/icons-react/icons/IconMessageCircle'
import { __iconNode as minus } from '@tabler/icons-react/icons/IconMinus'
import { __iconNode as moon } from '@tabler/icons-react/icons/IconMoon'
import { __iconNode as motorbike } from '@tabler/icons-react/icons/IconMotorbike'
import { __iconNode as note } from '@tabler/icons-react/icons/IconNote'
import { __iconNode as paint } from '@tabler/icons-react/icons/IconPaint'
import { __iconNode as password } from '@tabler/icons-react/icons/IconPassword'
import { __iconNode as pencil } from '@tabler/icons-react/icons/IconPencil'
import { __iconNode as percentage } from '@tabler/icons-react/icons/IconPercentage'
import { __iconNode as phone } from '@tabler/icons-react/icons/IconPhone'
import { __iconNode as photo } from '@tabler/icons-react/icons/IconPhoto'
import { __iconNode as pipeline } from '@tabler/icons-react/icons/IconPipeline'
import { __iconNode as playerPause } from '@tabler/icons-react/icons/IconPlayerPause'
import { __iconNode as plus } from '@tabler/icons-react/icons/IconPlus'
import { __iconNode as refresh } from '@tabler/icons-react/icons/IconRefresh'
import { __iconNode as restore } from '@tabler/icons-react/icons/IconRestore'
import { __iconNode as search } from '@tabler/icons-react/icons/IconSearch'
import { __iconNode as server2 } from '@tabler/icons-react/icons/IconServer2'
import { __iconNode as share } from '@tabler/icons-react/icons/IconShare'
import { __iconNode as sparkles } from '@tabler/icons-react/icons/IconSparkles'
import { __iconNode as stack2 } from '@tabler/icons-react/icons/IconStack2'
import { __iconNode as star } from '@tabler/icons-react/icons/IconStar'
import { __iconNode as sticker } from '@tabler/icons-react/icons/IconSticker'
import { __iconNode as tallymarks } from '@tabler/icons-react/icons/IconTallymarks'
import { __iconNode as tools } from '@tabler/icons-react/icons/IconTools'
import { __iconNode as trash } from '@tabler/icons-react/icons/IconTrash'
import { __iconNode as upload } from '@tabler/icons-react/icons/IconUpload'
import { __iconNode as user } from '@tabler/icons-react/icons/IconUser'
import { __iconNode as userCheck } from '@tabler/icons-react/icons/IconUserCheck'
import { __iconNode as userPlus } from '@tabler/icons-react/icons/IconUserPlus'
import { __iconNode as volume } from '@tabler/icons-react/icons/IconVolume'
import { __iconNode as volumeOff } from '@tabler/icons-react/icons/IconVolumeOff'
import { __iconNode as wallpaper } from '@tabler/icons-react/icons/IconWallpaper'
import { __iconNode as wifiOff } from '@tabler/icons-react/icons/IconWifiOff'
import { __iconNode as writingSign } from '@tabler/icons-react/icons/IconWritingSign'
import { __iconNode as x } from '@tabler/icons-react/icons/IconX'

/** The icons that use the text colour, by key, for buttons and states. */
export const lineIcons = {
  // moving about
  home: home,
  back: arrowLeft,
  forward: arrowRight,
  chevron: chevronRight,
  open_list: chevronDown,
  arrow_up: arrowUp,
  arrow_down: arrowDown,
  menu: menu2,
  dots: dots,
  dots_upright: dotsVertical,
  close: x,
  outside: externalLink,
  expand: layoutSidebarLeftExpand,
  // doing
  add: plus,
  minus: minus,
  edit: pencil,
  delete: trash,
  check: check,
  save: deviceFloppy,
  undo: arrowBackUp,
  restore: restore,
  refresh: refresh,
  search: search,
  filter: filter,
  copy: copy,
  clear_all: clearAll,
  adjust: adjustments,
  hold: playerPause,
  download: download,
  upload: upload,
  // sending out
  share: share,
  whatsapp: brandWhatsapp,
  pdf: fileTypePdf,
  excel: fileSpreadsheet,
  photo: photo,
  text: alignLeft,
  a4: file,
  // reaching people
  call: phone,
  mail: mail,
  mail_check: mailCheck,
  message: messageCircle,
  help: headset,
  map: mapPin,
  note: note,
  // seeing, lock, login
  eye: eye,
  eye_off: eyeOff,
  lock: lock,
  unlock: lockOpen,
  pin: password,
  two_step: auth2fa,
  fingerprint: fingerprint,
  login: login2,
  logout: logout,
  login_fail: lockX,
  user: user,
  user_add: userPlus,
  user_check: userCheck,
  owner: crown,
  // state
  done: circleCheck,
  clock: clock,
  failed: alertCircle,
  warning: alertTriangle,
  info: infoCircle,
  cancelled: circleX,
  blocked: ban,
  bell: bell,
  calendar: calendar,
  // sync
  cloud_done: cloudCheck,
  cloud_waiting: cloudUp,
  cloud_failed: cloudX,
  wifi_off: wifiOff,
  main_device: server2,
  join_device: link,
  devices: devices,
  // switches
  language: language,
  dark: moon,
  sound: volume,
  sound_off: volumeOff,
  animation: sparkles,
  star: star,
  keyboard: keyboard,
  number: hash,
  certificate: certificate,
  tally: tallymarks,
  // key caps
  key_enter: cornerDownLeft,
  // money
  card: creditCard,
  cheque: writingSign,
  percent: percentage,
  gift: gift,
  money_in: arrowDownLeft,
  money_out: arrowUpRight,
  // goods and work
  engine: engine,
  brake: disc,
  suspension: carSuspension,
  drop: droplet,
  battery: batteryAutomotive,
  bike: motorbike,
  cement: bucket,
  steel: grid4x4,
  paint: paint,
  pipe: pipeline,
  sanitary: bath,
  tiles: borderAll,
  tools: tools,
  roll: wallpaper,
  sheets: stack2,
  sticker: sticker,
  flex: flag3,
  gas: flame,
  vegetables: carrot,
  tea: coffee,
} satisfies Record<string, IconNode>
