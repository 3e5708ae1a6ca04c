import { createServer, type RequestListener, type Server } from 'node:http'

/**
 * An HTTP server for callers that wait for an answer before they ask again on the same connection, as browsers and web
 * servers do. Anybody else is cut off: he could put a hundred thousand requests in line within a moment.
 */
export const patientServer = (answer: RequestListener): Server =>
  createServer((request, response) => {
    // the connection belongs to the oldest request that is still to be answered
    if (response.socket) answer(request, response)
    else request.socket.destroy()
  })
