import {setAudioModeAsync} from 'expo-audio';

/** The number of recordings that are running or starting. */
let recordings = 0;
/** All opened sounds, playing or not. */
export const openSounds = new Set<{pause: () => void}>();

/**
 * Sets the phone's audio mode. Voice messages play even if the phone is silent. On iOS, recordings end as
 * soon as `allowsRecording` is false. But while it is true, iOS may play sounds through the earpiece, so it
 * is only true during recordings.
 */
export const applyAudioMode = () =>
  setAudioModeAsync({playsInSilentMode: true, allowsRecording: recordings > 0});

/** Whether a recording is running. Then no sound may play, because the microphone would record it. */
export const isRecording = () => recordings > 0;

export function beginRecording() {
  recordings++;
  openSounds.forEach(sound => sound.pause());
  return applyAudioMode();
}
export function endRecording() {
  recordings--;
  return applyAudioMode();
}
