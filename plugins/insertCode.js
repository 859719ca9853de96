const {CodeGenerator} = require('expo/config-plugins');

/**
 * Inserts `code` into the native file of `mod`, before the first line that matches `before`, or after the first
 * one that matches `after`. If no line matches, Expo has changed the file, and this throws an error. In the file,
 * comments with `name` enclose the code, so that the next `expo prebuild` finds and replaces it.
 */
exports.insertCode = ({modResults}, name, {before, after}, code) => {
  modResults.contents = CodeGenerator.mergeContents({
    src: modResults.contents,
    newSrc: code,
    tag: name,
    anchor: before ?? after,
    offset: before ? 0 : 1,
    comment: '//',
  }).contents;
};
