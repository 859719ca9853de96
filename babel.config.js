const preset = options => ['babel-preset-expo', {decorators: {legacy: true}, ...options}];
// The screens that navigation/screens.ts exports are only loaded when they are first used.
const isScreenList = file => /[\\/]navigation[\\/]screens\.ts$/.test(file);

module.exports = api => {
  api.cache(true);
  return {
    presets: [preset()],
    overrides: [
      {test: isScreenList, presets: [preset({lazyImports: true, disableImportExportTransform: false})]},
    ],
  };
};
