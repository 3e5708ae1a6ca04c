import type { ShopController } from '#core/shop/ShopController.ts'
import type { Random } from '../simulation/random.ts'
import type { RushShop } from './RushShop.ts'

export interface Person {
  /** which device it is */
  place: number
  shop: ShopController
}
type Work = (person: Person) => Promise<unknown> | unknown

/** How a kind of shop is played. */
export interface RushKind {
  /** what it has before the first customer comes */
  fill(shop: ShopController): Promise<unknown>
  /** who does what from now on, at which pace */
  work(crew: Crew): void
  /** the numbers on its papers, by series */
  numbers(shop: ShopController): Record<string, readonly (number | string)[]>
}

/** The people of a shop, each at a device. They work at their own pace, and now and then on the same thing. */
export class Crew {
  readonly random: Random
  /** what two of them did though it was to be done once */
  readonly doneTwice: Record<string, number> = {}
  readonly errors: string[] = []
  isOpen = true
  private readonly shop: RushShop
  private readonly done = new Map<string, number>()
  private keys = 0

  constructor(shop: RushShop) {
    this.shop = shop
    this.random = shop.random
  }

  newKey = (): string => `r${(++this.keys).toString(36)}`

  wait = (seconds: number): Promise<void> => this.shop.clock.sleep(seconds * 1000)

  /** Somebody does one of these again and again, each as often as its number says, with so many seconds between. */
  async works(place: number, [least, most]: [number, number], works: [often: number, work: Work][]): Promise<void> {
    const choices = works.flatMap(([often, work]) => Array<Work>(often).fill(work))
    while (this.isOpen) {
      await this.wait(least + this.random.next() * (most - least))
      if (this.isOpen) await this.do(place, this.random.pick(choices))
    }
  }

  /** The same for all three. */
  allWork(pace: [number, number], works: Parameters<Crew['works']>[2]): void {
    for (const place of this.shop.devices.keys()) void this.works(place, pace, works)
  }

  /** Somebody does this, and with this probability another one the same within a few seconds. */
  async together(person: Person, probability: number, work: Work): Promise<void> {
    this.meanwhile(person, probability, work)
    await work(person)
  }

  /** With this probability another one works on the same thing within a few seconds. */
  meanwhile({ place }: Person, probability: number, work: Work): void {
    if (!this.random.chance(probability)) return
    const other = this.random.pick(this.shop.devices.map((_, at) => at).filter((at) => at !== place))
    void this.wait(this.random.next() * 5).then(() => this.do(other, work))
  }

  /** Notes what is to be done once, such as cooking a dish. */
  once({ place }: Person, what: string, key: string): void {
    const before = this.done.get(`${what} ${key}`) ?? place
    this.done.set(`${what} ${key}`, before)
    if (before !== place) this.doneTwice[what] = (this.doneTwice[what] ?? 0) + 1
  }

  private async do(place: number, work: Work): Promise<void> {
    try {
      await work({ place, shop: this.shop.devices[place].shop })
    } catch (error) {
      this.errors.push(String((error as Error).stack))
    }
  }
}
