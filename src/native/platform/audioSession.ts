import {setAudioModeAsync} from 'expo-audio';

/** How many recordings run or are about to. */
let recordings = 0;
/** All sounds that could be heard. */
export const openSounds = new Set<{pause: () => void}>();

/**
 * Voice messages are heard although the phone is set to silent. iOS ends every recording as soon as a mode without
 * one is asked for; while there is one, it may play through the earpiece.
 */
export const applyAudioMode = () =>
  setAudioModeAsync({playsInSilentMode: true, allowsRecording: recordings > 0});

/** Nothing may sound then: the microphone would hear it. */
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
