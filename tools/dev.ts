import { createServer } from 'vite'
import { ownServer } from '#app/ownServer.ts'
import { userFolder } from '#app/platform.ts'

/** Serves the page from its sources and shows every change at once; behind it is the same server as in the program. */
const server = ownServer(userFolder())
const vite = await createServer({
  server: { port: Number(process.env.TALLIVO_PORT || 47213), strictPort: true },
  plugins: [
    {
      name: 'own-server',
      configureServer: ({ middlewares }) => {
        middlewares.use((request, response, next) => {
          if (request.url?.startsWith('/api/')) server.handle(request, response).catch(next)
          else next()
        })
      },
    },
  ],
})
await vite.listen()
vite.printUrls()
