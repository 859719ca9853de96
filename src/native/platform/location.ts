import {Accuracy, getCurrentPositionAsync, getLastKnownPositionAsync} from 'expo-location';
import {appSettings} from './serverConfig';

/** A position on earth. Empty if it isn't known. */
export interface Coordinates {
  latitude?: number;
  longitude?: number;
  accuracy?: number | null;
}

const TIMEOUT_MS = 30_000;
const FRESH_MS = 10_000;

/** Returns the phone's position. Rejects if it isn't found in time, or if the user hasn't allowed this. */
export async function currentPosition(): Promise<Coordinates> {
  const known = await getLastKnownPositionAsync({maxAge: FRESH_MS}).catch(() => null);
  if (known) return known.coords;
  let timer: ReturnType<typeof setTimeout>;
  const tooLate = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error('No position was found in time')), TIMEOUT_MS);
  });
  const found = getCurrentPositionAsync({accuracy: Accuracy.High});
  const {coords} = await Promise.race([found, tooLate]).finally(() => clearTimeout(timer));
  return coords;
}

/** Returns the postal address of a position, or undefined if there is none. */
export async function addressOf({latitude, longitude}: Coordinates): Promise<string | undefined> {
  const query = new URLSearchParams({
    latlng: `${latitude},${longitude}`,
    language: 'en',
    key: appSettings.geocodingKey,
  });
  const answer = await fetch(`https://maps.googleapis.com/maps/api/geocode/json?${query}`);
  const [first] = (await answer.json()).results ?? [];
  return first?.formatted_address ?? first?.address_components?.[0]?.long_name;
}
