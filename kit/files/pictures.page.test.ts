import { drawingSVG, ean13, qrcode } from 'bwip-js/generic'
import { expect, test } from 'vitest'
import { scalePhoto } from './pickPhoto.ts'
import { readCodes } from './readCodes.ts'

async function pictureOf(svg: string): Promise<ImageBitmap> {
  const image = new Image()
  image.src = `data:image/svg+xml,${encodeURIComponent(svg)}`
  await image.decode()
  const canvas = new OffscreenCanvas(640, 480)
  const context = canvas.getContext('2d')!
  context.fillStyle = '#fff'
  context.fillRect(0, 0, 640, 480)
  context.drawImage(image, 120, 60, 360, 300)
  return canvas.transferToImageBitmap()
}

test('codes are read from a picture without the internet', async () => {
  const code = ean13({ bcid: 'ean13', text: '8960001000015' }, drawingSVG())
  expect(await readCodes(await pictureOf(code))).toEqual(['8960001000015'])
  const qr = qrcode({ bcid: 'qrcode', text: 'TALLIVO|BILL|A1B-00418' }, drawingSVG())
  expect(await readCodes(await pictureOf(qr))).toEqual(['TALLIVO|BILL|A1B-00418'])
})

test('a photo is made smaller, keeps its form and loses its clear background to white', async () => {
  const canvas = new OffscreenCanvas(1200, 600)
  canvas.getContext('2d')
  const photo = await scalePhoto(await canvas.convertToBlob(), { side: 320, quality: 70 })
  const image = new Image()
  image.src = photo.url
  await image.decode()
  expect([image.naturalWidth, image.naturalHeight]).toEqual([320, 160])
  const context = new OffscreenCanvas(320, 160).getContext('2d')!
  context.drawImage(image, 0, 0)
  expect([...context.getImageData(160, 80, 1, 1).data]).toEqual([255, 255, 255, 255])
})
