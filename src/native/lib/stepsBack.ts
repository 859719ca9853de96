const STEPS_BACK = ['GO_BACK', 'POP'];

/**
 * Whether a navigation action is the user going back. Only then can a screen ask before it closes, and not
 * when the session ends, for example.
 */
export const isStepBack = ({type}: {type: string}) => STEPS_BACK.includes(type);
