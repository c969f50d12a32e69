import { restartNetwork } from './network'

// Each file there adds the resources of one subject, and the records behind them.
import.meta.glob('./resources/*.ts', { eager: true })

export { handle } from './server'
export { restartNetwork }
