import { prepareBrowser } from './prepareBrowser.ts'
import { preparePage } from './preparePage.ts'

if (!process.argv.includes('--no-window')) prepareBrowser()
if (preparePage()) await import('../app/main.ts')
else process.exitCode = 1
