const app = require('../jest.config');
const preset = require('jest-expo/jest-preset');

// Compiled as for a phone's engine, which has classes of its own: what is measured is what runs there.
const [babelJest, options] = preset.transform['\\.[jt]sx?$'];
const asOnPhones = {...options, caller: {...options.caller, engine: 'hermes'}};

module.exports = {
  ...app,
  rootDir: '..',
  testMatch: ['<rootDir>/bench/run.ts'],
  transform: {...preset.transform, '\\.[jt]sx?$': [babelJest, asOnPhones]},
};
