import { expect, onTestFinished, test } from 'vitest'
import { listen } from './openDevice.ts'
import { signUp, type } from './openProgram.ts'
import { testProgram } from './testProgram.ts'

const program = testProgram()

test('a picture that another device has put at a web address is fetched from no screen and for no paper', async () => {
  const fetched: string[] = []
  const stranger = await listen((request, response) => {
    fetched.push(request.url!)
    response.writeHead(200, { 'Access-Control-Allow-Origin': '*', 'Content-Type': 'image/svg+xml' })
    response.end('<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9" />')
  })
  onTestFinished(stranger.close)
  const page = await program.start()
  await signUp(page)
  const ask = async (action: string, body: object, token = '') => {
    const init = { method: 'POST', body: JSON.stringify(body), headers: { 'X-Pos-Token': token } }
    const answer = await (await fetch(`http://localhost:${program.port}/api/?action=${action}`, init)).json()
    expect(answer).toMatchObject({ ok: true })
    return answer
  }
  const { token } = await ask('sign_in', { email: 'rehmat@example.com', password: 'secret12' })
  const [photo, logo] = ['photo', 'logo'].map((name) => `${stranger.address}${name}.svg`)
  const product = { name: 'Aata 10 kg', salePrice: 1150, purchasePrice: 1000, stockQuantity: 20, imageUrl: photo }
  await ask(
    'commit',
    {
      writes: [
        { col: 'profile', id: 'logo', set: { picture: logo } },
        { col: 'products', id: 'p', set: product },
      ],
    },
    token,
  )
  await page.getByRole('button', { name: 'Products' }).first().press('Enter')
  await page.getByText('Aata 10 kg').first().waitFor()
  await page.getByRole('button', { name: 'Counter' }).first().press('Enter')
  await type(page, 'aata')
  await page.keyboard.press('F9')
  await page.keyboard.press('F9')
  await page.getByText('Bill ban gaya').waitFor()
  await page.getByRole('button', { name: 'Print Receipt' }).first().press('Enter')
  await expect.poll(program.printed).toHaveLength(1)
  expect(fetched).toEqual([])
})
