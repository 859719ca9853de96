import {applicationId, nativeApplicationVersion, nativeBuildVersion} from 'expo-application';
import Constants from 'expo-constants';

const {expoConfig} = Constants;

/** Version and build number, as in "2.0.0.14"; a browser knows no build. */
export const readableVersion = [nativeApplicationVersion ?? expoConfig?.version, nativeBuildVersion]
  .filter(Boolean)
  .join('.');

/** What the stores know the app by. */
export const bundleId = applicationId ?? expoConfig?.ios?.bundleIdentifier ?? '';
