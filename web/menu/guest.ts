// The page behind a table's QR card. It runs on guests' phones, so it imports types only and none of the shop's code.
import type { GuestMenu } from '#server/guests/guestMenu.ts'
import type { GuestStatus } from '#server/guests/guestOrders.ts'

type Dish = GuestMenu['dishes'][number]

/** A dish in one size, as the server names it: menu item, size and quantity. */
interface Line {
  m: string
  s: string
  q: number
}

/** Kept on the phone, so that a reload loses neither the chosen dishes nor the orders that were sent. */
interface Visit {
  lines: Line[]
  /** of the order that is being put together; it is sent again under the same key */
  key: string
  sent: { key: string; text: string }[]
}

const link = new URLSearchParams(location.search)
const card = { s: link.get('s') ?? '', t: link.get('t') ?? '' }
const storageKey = `guest ${card.s} ${card.t}`
const visitLasts = 4 * 3_600_000
const mostQuantity = 50

const states: Record<string, string> = {
  pending: 'Bhej diya',
  new: 'Kitchen mein',
  cooking: 'Ban raha hai',
  ready: 'Tayyar hai',
  served: 'Serve ho gaya',
  rejected: 'Qabool nahi hua',
  cancelled: 'Cancel ho gaya',
}

/** Behind an Urdu name it keeps the next quantity at its own dish. */
const leftToRight = '\u200e'

const byId = <T extends HTMLElement>(id: string) => document.getElementById(id) as T
const money = (amount: number) => `Rs ${Math.round(amount).toLocaleString('en-US')}`
const newKey = () =>
  [...crypto.getRandomValues(new Uint8Array(16))].map((byte) => byte.toString(16).padStart(2, '0')).join('')

/** Texts always become text nodes, never markup. */
function element<Tag extends keyof HTMLElementTagNameMap>(tag: Tag, className: string, ...children: (Node | string)[]) {
  const made = document.createElement(tag)
  made.className = className
  made.append(...children)
  return made
}

class ServerRefusal extends Error {}

async function ask<T>(action: string, query: Record<string, string> = {}, body?: object): Promise<T> {
  const address = `../api/?${new URLSearchParams({ action, ...card, ...query })}`
  const timeout = new AbortController()
  setTimeout(() => timeout.abort(), 20_000)
  const response = await fetch(address, {
    signal: timeout.signal,
    ...(body && { method: 'POST', body: JSON.stringify(body) }),
  })
  const answer = await response.json()
  if (!answer.ok) throw new ServerRefusal(answer.message)
  return answer
}

const problemText = (error: unknown) =>
  error instanceof ServerRefusal ? error.message : 'Internet nahi chal raha. Dobara try karein.'

function readVisit(): Visit {
  try {
    const { lines, key, sent, at } = JSON.parse(localStorage.getItem(storageKey) ?? '')
    if (Date.now() - at < visitLasts) return { lines, key, sent }
  } catch {
    // the first visit, or a phone that keeps nothing
  }
  return { lines: [], key: newKey(), sent: [] }
}

function keepVisit(): void {
  try {
    localStorage.setItem(storageKey, JSON.stringify({ ...visit, at: Date.now() }))
  } catch {
    // ordering works without it
  }
}

const visit = readVisit()
let menu: GuestMenu

const variantsOf = (dish: Dish) => (dish.sizes.length > 0 ? dish.sizes : [{ n: '', p: dish.price }])
const canOrder = () => menu.takesOrders && menu.tableName !== ''

function describe({ m, s }: Pick<Line, 'm' | 's'>) {
  const dish = menu.dishes.find(({ id }) => id === m)
  const variant = dish && variantsOf(dish).find(({ n }) => n === s)
  return variant && { name: s ? `${dish.name} (${s})` : dish.name, price: variant.p }
}

/** Every stepper on the page follows the order through these. */
const steppers = new Map<HTMLElement, () => void>()

function stepper(m: string, s: string): HTMLElement {
  const line = () => visit.lines.find((other) => other.m === m && other.s === s)
  const button = (sign: string, by: number) => {
    const made = element('button', '', sign)
    made.type = 'button'
    made.setAttribute('aria-label', `${describe({ m, s })?.name}: ${sign}`)
    made.onclick = () => {
      if (!line()) visit.lines.push({ m, s, q: 0 })
      line()!.q = Math.min(line()!.q + by, mostQuantity)
      showOrder()
    }
    return made
  }
  const [minus, count] = [button('−', -1), element('b', '')]
  const made = element('span', 'stepper', minus, count, button('+', 1))
  steppers.set(made, () => {
    count.textContent = String(line()?.q ?? '')
    minus.hidden = !line()
  })
  return made
}

const orderSum = () => visit.lines.reduce((sum, line) => sum + line.q * describe(line)!.price, 0)

function showOrder(): void {
  visit.lines = visit.lines.filter((line) => line.q > 0 && describe(line))
  keepVisit()
  for (const [made, update] of steppers) made.isConnected ? update() : steppers.delete(made)
  const count = visit.lines.reduce((sum, { q }) => sum + q, 0)
  const total = money(orderSum())
  byId('bar').hidden = count === 0 || !canOrder()
  byId('review').textContent = `Order dekhein • ${count} items • ${total}`
  byId('send').textContent = `Order bhejein • ${total}`
  byId<HTMLButtonElement>('send').disabled = count === 0
}

function showLines(): void {
  const rows = visit.lines.flatMap((line) => {
    const found = describe(line)
    if (!found) return []
    return element(
      'div',
      'row',
      element('span', '', found.name, element('p', 'small', money(found.price))),
      stepper(line.m, line.s),
    )
  })
  byId('lines').replaceChildren(...rows)
  showOrder()
}

/** A restaurant's own photos are fetched when they come into view. */
const photos = new IntersectionObserver((entries) => {
  for (const { target, isIntersecting } of entries) {
    if (!isIntersecting || !(target instanceof HTMLImageElement)) continue
    photos.unobserve(target)
    ask<{ photo: string }>('guest_photo', { dish: target.dataset.dish! }).then(
      ({ photo }) => target.setAttribute('src', photo),
      () => target.remove(),
    )
  }
})

function dishCard(dish: Dish): HTMLElement {
  const picture = Object.assign(element('img', ''), { alt: '', loading: 'lazy' })
  if (dish.picture) picture.src = `../assets/food/${dish.picture}`
  picture.dataset.dish = dish.id
  if (dish.hasPhoto) photos.observe(picture)
  const rows = variantsOf(dish).map(({ n, p }) =>
    element(
      'div',
      'row',
      element('span', '', n && `${n} • `, element('b', '', money(p))),
      canOrder() ? stepper(dish.id, n) : '',
    ),
  )
  const about = [dish.deal.join(`${leftToRight} + `), dish.desc]
    .filter(Boolean)
    .map((text) => element('p', 'small', text))
  const texts = element('div', '', element('h3', '', dish.name), ...about, ...rows)
  return element('article', 'card dish', dish.picture || dish.hasPhoto ? picture : '', texts)
}

function menuNotice(): string {
  if (menu.dishes.length === 0) return 'Menu abhi khali hai.'
  if (!menu.takesOrders) return 'QR se order abhi band hai. Waiter ko bulayein.'
  return menu.tableName ? '' : 'Order bhejne ke liye apne table ka QR card scan karein.'
}

async function showMenu(): Promise<void> {
  menu = await ask<GuestMenu>('guest_menu')
  document.title = `${menu.shop} - Menu`
  byId('shop').textContent = menu.shop || 'Menu'
  byId('tagline').textContent = menu.tagline
  Object.assign(byId('table'), { textContent: `Table ${menu.tableName}`, hidden: !menu.tableName })
  byId('notice').textContent = menuNotice()
  byId('tax').textContent = menu.taxPct > 0 ? `Bill mein ${menu.taxPct}% tax alag se lagega.` : ''
  const groups = menu.categories.map((category, at) => ({ category, title: category || 'Menu', id: `category-${at}` }))
  byId('categories').replaceChildren(
    ...groups.map(({ title, id }) => Object.assign(element('a', '', title), { href: `#${id}` })),
  )
  byId('dishes').replaceChildren(
    ...groups.flatMap(({ category, title, id }) => [
      Object.assign(element('h2', '', title), { id }),
      ...menu.dishes.filter(({ cat }) => cat === category).map(dishCard),
    ]),
  )
  showLines()
}

let shownStatus = ''

async function showStatus(): Promise<void> {
  const status = await ask<GuestStatus>('guest_status', {
    orders: visit.sent
      .slice(-10)
      .map(({ key }) => key)
      .join(),
  })
  // A screen reader would read it out again each time.
  if (JSON.stringify(status) === shownStatus) return
  shownStatus = JSON.stringify(status)
  const orders = status.orders.reverse().map(({ key, state, reason }) => {
    const text = visit.sent.find((sent) => sent.key === key)?.text ?? ''
    const what = element('span', '', text, reason && element('p', 'refusal', `Wajah: ${reason}`))
    return element('div', 'card row', what, element('b', `state ${state}`, states[state] ?? state))
  })
  byId('status').replaceChildren(
    ...status.messages.map(({ text }) => element('p', 'notice', text)),
    ...(orders.length > 0 ? [element('h2', '', 'Aap ke orders'), ...orders] : []),
  )
}

const refreshStatus = () => (document.hidden ? undefined : showStatus().catch(() => undefined))

async function send(event: Event): Promise<void> {
  event.preventDefault()
  const button = byId<HTMLButtonElement>('send')
  if (button.disabled) return
  button.disabled = true
  byId('refusal').textContent = ''
  const [customer, note] = [byId<HTMLInputElement>('customer'), byId<HTMLInputElement>('note')]
  try {
    const order = {
      key: visit.key,
      lines: visit.lines,
      total: orderSum(),
      customer: customer.value,
      note: note.value,
    }
    const stored = await ask<{ lines: Line[] }>('guest_order', {}, order)
    // After a lost answer the server has the first sending. What was added since stays for the next order.
    for (const line of visit.lines) line.q -= stored.lines.find(({ m, s }) => m === line.m && s === line.s)?.q ?? 0
    const text = stored.lines.map((line) => `${line.q}× ${describe(line)?.name ?? ''}`).join(`${leftToRight}, `)
    visit.sent.push({ key: visit.key, text })
    visit.key = newKey()
    note.value = ''
    byId<HTMLDialogElement>('order').close()
    scrollTo(0, 0)
    void refreshStatus()
  } catch (error) {
    byId('refusal').textContent = problemText(error)
    if (error instanceof ServerRefusal) await showMenu().catch(() => undefined)
  }
  showOrder()
}

byId('form').onsubmit = send
byId('back').onclick = () => byId<HTMLDialogElement>('order').close()
byId('review').onclick = () => {
  showLines()
  byId<HTMLDialogElement>('order').showModal()
}

showMenu().then(
  () => {
    void refreshStatus()
    setInterval(refreshStatus, 5_000)
    document.addEventListener('visibilitychange', refreshStatus)
  },
  (error) => byId('notice').replaceChildren(problemText(error)),
)
