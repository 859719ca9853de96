// Mends the share extension that expo-share-intent writes for iOS. It ended as soon as the last item was ready, and left
// behind the others that still loaded; of a text and a file shared together it handed over only one. Its copies it never
// removed.
const {readFileSync, writeFileSync} = require('node:fs');
const path = require('node:path');
const {withFinalizedMod} = require('expo/config-plugins');

/** Each item ended with this, which counts on the last one to come last. */
const END_OF_ITEM =
  /if index == \(content\.attachments\?\.count\)! - 1 \{[^{}]*?redirectToHostApp\(type: \.\w+\)\s*\}/g;
const END_OF_VIDEO = /(forVideo: newPath,[^{}]*else \{\s*)return/g;

/** Here it puts its copies. */
const SHARED_FOLDER =
  /FileManager\.default\s*\.containerURL\(\s*forSecurityApplicationGroupIdentifier: self\.hostAppGroupIdentifier\)/g;

/** A film that the phone itself can't show, such as an AVI, has no still, and can be sent all the same. */
const VIDEO_WITHOUT_STILL = `self.sharedMedia.append(
                SharedMediaFile(
                  path: newPath.absoluteString, thumbnail: nil, fileName: fileName, fileSize: fileSize,
                  width: nil, height: nil, duration: nil, mimeType: mimeType, type: .video))
              self.finish(content, index)
              return`;

const FINISH = `
  private var finished = 0
  /// Where each file stood among what was shared.
  private var places: [Int] = []

  /// Hands everything over once all of it is there, in whatever order it came.
  private func finish(_ content: NSExtensionItem, _ index: Int) {
    finished += 1
    if places.count < sharedMedia.count { places.append(index) }
    guard finished == content.attachments?.count else { return }
    guard sharedMedia.count + sharedText.count + sharedWebUrl.count == finished else {
      dismissWithError(message: "A file cannot be read")
      return
    }
    removeOldCopies()
    var texts = sharedText
    for link in sharedWebUrl where !texts.contains(where: { $0.contains(link.url) }) {
      texts.append(link.url)
    }
    let userDefaults = UserDefaults(suiteName: hostAppGroupIdentifier)
    if sharedMedia.isEmpty {
      userDefaults?.set([texts.joined(separator: "\\n")], forKey: sharedKey)
      redirectToHostApp(type: .text)
      return
    }
    let files = zip(places, sharedMedia).sorted { $0.0 < $1.0 }.map { $0.1 }
    // The library has one list for a share: src/native/platform/sharedItems.ts knows these by their type.
    let textsBeside = texts.map {
      SharedMediaFile(
        path: "file:///", thumbnail: nil, fileName: $0, fileSize: nil, width: nil, height: nil,
        duration: nil, mimeType: "text", type: .file)
    }
    userDefaults?.set(toData(data: files + textsBeside), forKey: sharedKey)
    redirectToHostApp(type: .media)
  }

  /// Copies lie in a folder of their own: what is beside it belongs to the app, above all its databases.
  private var copies: URL? {
    let folder = FileManager.default
      .containerURL(forSecurityApplicationGroupIdentifier: hostAppGroupIdentifier)?
      .appendingPathComponent("shared", isDirectory: true)
    if let folder { try? FileManager.default.createDirectory(at: folder, withIntermediateDirectories: true) }
    return folder
  }

  /// What was shared a day ago has been sent, or won't be.
  private func removeOldCopies() {
    guard let copies else { return }
    let keys: Set<URLResourceKey> = [.addedToDirectoryDateKey]
    let files = try? FileManager.default.contentsOfDirectory(at: copies, includingPropertiesForKeys: Array(keys))
    for file in files ?? [] {
      guard let added = try? file.resourceValues(forKeys: keys).addedToDirectoryDate else { continue }
      if added.timeIntervalSinceNow < -86_400 { try? FileManager.default.removeItem(at: file) }
    }
  }
`;

/** Fails when a new version of the library looks different: then it may need no mending, or another one. */
function replace(source, found, replacement, count) {
  const places = source.match(found)?.length ?? 0;
  if (places !== count) {
    throw new Error(`plugins/shareExtension.js expected ${count} places like ${found}, and found ${places}.`);
  }
  return source.replace(found, replacement);
}

module.exports = config =>
  withFinalizedMod(config, [
    'ios',
    finalized => {
      const file = path.join(
        finalized.modRequest.platformProjectRoot,
        'ShareExtension',
        'ShareViewController.swift',
      );
      let source = readFileSync(file, 'utf8');
      source = replace(source, END_OF_ITEM, 'self.finish(content, index)', 6);
      source = replace(source, END_OF_VIDEO, `$1${VIDEO_WITHOUT_STILL}`, 1);
      source = replace(source, SHARED_FOLDER, 'self.copies', 5);
      source = replace(source, /\n {2}enum RedirectType \{/g, `${FINISH}$&`, 1);
      writeFileSync(file, source);
      return finalized;
    },
  ]);
