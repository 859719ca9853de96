const STEPS_BACK = ['GO_BACK', 'POP'];

/**
 * Whether a navigation action means that the user goes back. Only then should a screen ask before it closes,
 * and not when it closes because the session has ended, for example.
 */
export const isStepBack = ({type}: {type: string}) => STEPS_BACK.includes(type);
