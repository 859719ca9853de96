// The object database runs on our own adapter over expo-sqlite: its native code stays out of phone builds.
const stayOut = {platforms: {android: null, ios: null}};

module.exports = {
  dependencies: {
    '@nozbe/watermelondb': stayOut,
    '@nozbe/simdjson': stayOut,
  },
};
