const app = require('../jest.config');
const preset = require('jest-expo/jest-preset');

// Compiles the code as for Hermes, the JavaScript engine on phones. So the benchmark runs the same code as a
// phone.
const [babelJest, options] = preset.transform['\\.[jt]sx?$'];
const asOnPhones = {...options, caller: {...options.caller, engine: 'hermes'}};

module.exports = {
  ...app,
  rootDir: '..',
  testMatch: ['<rootDir>/bench/run.ts'],
  transform: {...preset.transform, '\\.[jt]sx?$': [babelJest, asOnPhones]},
};
