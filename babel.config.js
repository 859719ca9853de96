const preset = options => ['babel-preset-expo', {decorators: {legacy: true}, ...options}];
// What this file passes on loads when it is first read.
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
