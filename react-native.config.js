// The database library uses the app's own adapter for expo-sqlite. So its native code is excluded from phone
// builds.
const stayOut = {platforms: {android: null, ios: null}};

module.exports = {
  dependencies: {
    '@nozbe/watermelondb': stayOut,
    '@nozbe/simdjson': stayOut,
  },
};
