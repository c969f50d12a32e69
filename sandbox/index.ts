import { restartNetwork } from './data/network'

// Each of these files registers sample records, or the requests of one path.
import.meta.glob(['./data/samples/*.ts', './resources/*.ts'], { eager: true })

export { handle } from './server/server'
export { restartNetwork }
