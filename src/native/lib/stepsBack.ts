const STEPS_BACK = ['GO_BACK', 'POP'];

/** Only the user's step back out of a screen waits for an answer: the end of a session doesn't. */
export const isStepBack = ({type}: {type: string}) => STEPS_BACK.includes(type);
