import { buildSample } from '../../scripts/tools.js'

/** Before the first test, so that all of them run the app as it is now. */
export default buildSample
