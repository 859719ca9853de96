// The database library uses the app's own adapter for expo-sqlite. So its native code is excluded from phone
// builds.
const excluded = {platforms: {android: null, ios: null}};

module.exports = {
  dependencies: {
    '@nozbe/watermelondb': excluded,
    '@nozbe/simdjson': excluded,
  },
};
