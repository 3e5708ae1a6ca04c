import { test } from 'vitest'
const load = (d: string) => import(/* @vite-ignore */ d + '/editions/tourOperator/travel/tickets/form/ticketDraft.ts')
test('x', async () => {
  const N: any = await load('/tmp/h/q-h'), O: any = await load('/tmp/h/q-h-old')
  let seed = 11
  const rnd = () => ((seed = (seed * 48271) % 2147483647) / 2147483647)
  const pick = (n: number) => Math.floor(rnd() * n)
  const has = (r: () => boolean) => Object.fromEntries(N.formFeatures.map((k: string) => [k, r()]))
  const amt = (p: number) => (rnd() < p ? '' : String(rnd() < 0.15 ? 0 : rnd() < 0.3 ? 100.5 * (1 + pick(9)) : 100 * (1 + pick(9))))
  const count: any = {}; const ex: any = {}
  const note = (k: string, e: any) => { count[k] = (count[k] ?? 0) + 1; (ex[k] ??= []).length < 3 && ex[k].push(JSON.stringify(e)) }
  for (let i = 0; i < 40000; i++) {
    const M = rnd() < 0.5 ? N : O
    const setup0 = { has: has(() => rnd() < 0.8), hidesCost: false }
    const others = Array.from({ length: pick(3) }, (_, j) => ({ name: 'P' + j, passport: '', pass_exp: '', dob: '', nation: '', cost: amt(0.4), sale: amt(0.4) }))
    const typed = { ...M.startDraft(setup0), passenger_name: 'ALI', purchase: amt(0.2), sale: amt(0.1), isFareOn: rnd() < 0.15, fare: { cBase: amt(.3), cTax: amt(.3), cOther: '', sBase: '900', sTax: amt(.3), sFee: '', disc: '' }, mainPrice: { cost: amt(0.4), sale: amt(0.4) }, others }
    const e = M.entryOf(typed, setup0)
    const stored: any = { ...e, sale_price: e.net_fare + e.taxes + e.markup, taxes: e.taxes }
    if (!(stored.sale_price > 0)) continue
    const who = M === N ? 'new' : 'old'
    for (const [how, setup] of [['same', { ...setup0, edited: stored }], ['otherSwitches', { has: has(() => rnd() < 0.7), hidesCost: false, edited: stored }], ['hidden', { ...setup0, hidesCost: true, edited: stored }]] as any) {
      for (const [code, C] of [['N', N], ['O', O]] as any) {
        const d = C.startDraft(setup)
        const r = C.entryOf(d, setup)
        const k = `${who} ${how} ${code}`
        count[k + ' runs'] = (count[k + ' runs'] ?? 0) + 1
        const near = (a: number, b: number) => Math.abs(a - b) < 0.011
        if (!near(r.net_fare + r.taxes, stored.net_fare + stored.taxes) || !near(r.markup, stored.markup)) note(k + ' PRICE', { typed: { p: typed.purchase, s: typed.sale, m: typed.mainPrice, o: others.map((x: any) => [x.cost, x.sale]), fare: typed.isFareOn && typed.fare }, has: setup0.has, has2: setup.has, stored: [stored.net_fare + stored.taxes, stored.sale_price, stored.pax.map((x: any) => [x.cost, x.sale])], r: [r.net_fare + r.taxes, r.markup] })
        else if (JSON.stringify(r.pax) !== JSON.stringify(stored.pax)) note(k + ' pax', { stored: [stored.net_fare + stored.taxes, stored.sale_price, stored.pax.map((x: any) => [x.cost, x.sale])], r: r.pax.map((x: any) => [x.cost, x.sale]) })
      }
    }
  }
  console.log(JSON.stringify(count, null, 1)); for (const k in ex) if (/N /.test(k)) console.log(k, ex[k].join('\n'))
})
