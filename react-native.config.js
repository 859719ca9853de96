// The object database runs on our own adapter over expo-sqlite: its native code stays out of phone builds.
module.exports = {
  dependencies: {
    '@nozbe/watermelondb': {platforms: {android: null, ios: null}},
  },
};
