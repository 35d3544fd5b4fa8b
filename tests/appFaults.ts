/** How a journey names what has gone wrong in the app's own code: no busy computer is to blame for that. */
export const APP_FAULTS = 'faults in the app\'s own code'
