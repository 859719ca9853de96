const STEPS_BACK = ['GO_BACK', 'POP'];

/**
 * Whether a navigation action means that the user goes back. Only then should a screen ask before it closes.
 * If the session ends, for example, it has to close at once.
 */
export const isStepBack = ({type}: {type: string}) => STEPS_BACK.includes(type);
