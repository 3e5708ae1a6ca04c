import { pageFiles } from '#core/database/files/pageFiles.ts'

/** Puts a shop's file where the program looks for it, as an earlier version has left it there. */
addEventListener('message', async ({ data }: MessageEvent<string>) => {
  const files = await pageFiles()
  files.write('shop.db', new Uint8Array(await (await fetch(data)).arrayBuffer()))
  postMessage('')
})
