// The program's database worker, which stands still in the middle of its work.
import './standStill.ts'
import '#web/database.worker.ts'
