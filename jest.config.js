// All computers use the same time zone. Tests can change it with test/timeZone.ts.
process.env.TZ = 'UTC';

module.exports = {
  preset: 'jest-expo',
  testMatch: ['<rootDir>/{src,server,scripts}/**/*.test.{ts,tsx}'],
  moduleNameMapper: {
    '^@/platform/sqlite$': '<rootDir>/test/sqlite',
    // Unit tests have no notification area. The browser's replacement records the notifications.
    '^@/platform/pushNotifications$': '<rootDir>/src/native/platform/pushNotifications.web',
    '^@/(.*)$': '<rootDir>/src/native/$1',
    '^@server/(.*)$': '<rootDir>/server/$1',
  },
  transformIgnorePatterns: [
    '/node_modules/(?!(.pnpm|react-native|@react-native|@react-native-community|expo|@expo|@expo-google-fonts|react-navigation|@react-navigation|@native-html|@nozbe|@gorhom|@shopify|emojibase-data|stringify-entities|character-entities[^/]*|uuid|react-redux|redux|immer|gifted-charts-core)/?)',
  ],
  setupFiles: ['<rootDir>/test/setup.ts'],
};
