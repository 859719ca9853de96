import {notBuiltYet} from './notBuiltYet';

/**
 * Every screen the navigators show, by the name of its component. A new screen is imported here, gets a
 * line in `built`, and loses its line in './notBuiltYet'.
 */
const built = {};

export const screens = {...notBuiltYet, ...built};
