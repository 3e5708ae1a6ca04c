import { createServer } from 'vite'

/** Shows every member of the component kit in every theme. */
const vite = await createServer({
  // `npm run dev` may run beside it
  cacheDir: '../node_modules/.vite/kit',
  server: { port: Number(process.env.TALLIVO_PORT || 47214), open: false },
})
await vite.listen()
console.log(`${vite.resolvedUrls?.local[0]}kit.html`)
