import {requestRecordingPermissionsAsync} from 'expo-audio';
import {requestCameraPermissionsAsync, requestMediaLibraryPermissionsAsync} from 'expo-image-picker';
import {requestForegroundPermissionsAsync} from 'expo-location';
import {PermissionsAndroid, Platform, type Permission, type Rationale} from 'react-native';
import {isAndroid} from './flags';

/** "denied" may be asked again; "never_ask_again" (Android) and "blocked" (iOS) only change in the settings. */
export type PermissionAnswer = 'granted' | 'denied' | 'never_ask_again' | 'blocked';
export type Ability =
  'camera' | 'photos' | 'readStorage' | 'writeStorage' | 'microphone' | 'location' | 'contacts';
export type PermissionAnswers<A extends Ability = Ability> = Record<A, PermissionAnswer>;

const ANDROID_13 = 33;

const androidNames: Partial<Record<Ability, Permission>> = {
  camera: 'android.permission.CAMERA',
  microphone: 'android.permission.RECORD_AUDIO',
  location: 'android.permission.ACCESS_FINE_LOCATION',
  contacts: 'android.permission.READ_CONTACTS',
  // Android 13 did away with these two: it never grants them, and its own pickers need none.
  ...(isAndroid && Number(Platform.Version) < ANDROID_13
    ? {
        readStorage: 'android.permission.READ_EXTERNAL_STORAGE',
        writeStorage: 'android.permission.WRITE_EXTERNAL_STORAGE',
      }
    : undefined),
};

/** What Android tells who has refused once and is asked again. iOS has such texts in the app's settings. */
const reasons: Partial<Record<Ability, Rationale>> = {
  location: {
    title: 'Location Access Required',
    message: 'This App needs to Access your location',
    buttonPositive: 'OK',
  },
};

const iosRequests: Partial<Record<Ability, () => Promise<{granted: boolean; canAskAgain: boolean}>>> = {
  camera: requestCameraPermissionsAsync,
  photos: () => requestMediaLibraryPermissionsAsync(),
  microphone: requestRecordingPermissionsAsync,
  location: requestForegroundPermissionsAsync,
};

/** Asks the user for what the system guards; what it doesn't guard is granted. */
export async function requestPermissions<A extends Ability>(
  ...abilities: A[]
): Promise<PermissionAnswers<A>> {
  const answers = Object.fromEntries(abilities.map(ability => [ability, 'granted'])) as PermissionAnswers<A>;
  if (isAndroid) {
    const guarded = abilities.filter(ability => androidNames[ability]);
    if (guarded.length === 0) return answers;
    const [first, ...others] = guarded;
    if (reasons[first] && others.length === 0) {
      answers[first] = await PermissionsAndroid.request(androidNames[first]!, reasons[first]);
      return answers;
    }
    const given = await PermissionsAndroid.requestMultiple(guarded.map(ability => androidNames[ability]!));
    for (const ability of guarded) answers[ability] = given[androidNames[ability]!];
    return answers;
  }
  // One question after the other: iOS shows one at a time.
  for (const ability of abilities) {
    const answer = await iosRequests[ability]?.();
    if (answer && !answer.granted) answers[ability] = answer.canAskAgain ? 'denied' : 'blocked';
  }
  return answers;
}
