import languageAddress from '@tesseract.js-data/eng/4.0.0_best_int/eng.traineddata.gz?url'
import { createWorker, type LoggerMessage, OEM, type Worker } from 'tesseract.js'
import workerAddress from 'tesseract.js/dist/worker.min.js?url'
import coreAddress from 'tesseract.js-core/tesseract-core-simd-lstm.wasm.js?url'

const absolute = (address: string) => new URL(address, location.href).href

/** Every file is named here, so that the library fetches nothing from elsewhere. */
export const startRecognition = (logger: (message: LoggerMessage) => void): Promise<Worker> =>
  createWorker('eng', OEM.LSTM_ONLY, {
    workerPath: absolute(workerAddress),
    corePath: absolute(coreAddress),
    // the library adds a file name of its own; behind a question mark it changes nothing
    langPath: `${absolute(languageAddress)}?`,
    workerBlobURL: false,
    cacheMethod: 'none',
    logger,
  })
