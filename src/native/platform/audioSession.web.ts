// These functions do nothing, because browsers decide themselves whether other sounds may play.
export function holdAudio(_user: object) {}
export function releaseAudio(_user: object) {}
export function pauseSounds() {}
