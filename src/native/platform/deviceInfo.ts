import {applicationId, nativeApplicationVersion, nativeBuildVersion} from 'expo-application';
import Constants from 'expo-constants';

const {expoConfig} = Constants;

/** The version and build number, such as "2.0.0.14". Browsers have no build number. */
export const readableVersion = [nativeApplicationVersion ?? expoConfig?.version, nativeBuildVersion]
  .filter(Boolean)
  .join('.');

/** The id of the app in the app stores. */
export const bundleId = applicationId ?? expoConfig?.ios?.bundleIdentifier ?? '';
