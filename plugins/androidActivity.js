// Changes the activity of the Android app, which shows all of its screens.
const {AndroidConfig, withAndroidManifest, withMainActivity} = require('expo/config-plugins');
const {insertCode} = require('./insertCode');

const IMPORTS = `import android.content.Intent
import android.view.MotionEvent`;

const IGNORE_OLD_INTENT = `\
    // If Android has ended the app in the background, it later restarts it with the old intent. Then the app
    // would offer an old share again.
    if (savedInstanceState != null) intent = Intent(Intent.ACTION_MAIN)`;

const END_LAUNCH_SCREEN = `\
    // On Android 12 and 13, Expo's own way to fade out the launch screen can fail. If the user leaves the app
    // while it is loading and comes back later, the launch screen covers the app until it is closed. Without
    // Expo's listener, Android itself removes the launch screen.
    if (Build.VERSION.SDK_INT in Build.VERSION_CODES.S..Build.VERSION_CODES.TIRAMISU) {
      splashScreen.clearOnExitAnimationListener()
    }`;

const FUNCTIONS = `
  override fun onNewIntent(intent: Intent) {
    // Stores the intent, because the app may read it only later: when its code has loaded, or when the user
    // has signed in. A stored share is only replaced by another share. Otherwise it would be lost when the
    // user taps the app icon or a sign-in link.
    val waits = getIntent().hasExtra(Intent.EXTRA_STREAM) || getIntent().hasExtra(Intent.EXTRA_TEXT)
    if (!waits || intent.action?.startsWith(Intent.ACTION_SEND) == true) setIntent(intent)
    super.onNewIntent(intent)
  }

  // Android's scroll view can fail with an error about a "pointerIndex" if somebody touches it with two
  // fingers and lifts one. This function ignores the error. Otherwise the app would crash.
  override fun dispatchTouchEvent(event: MotionEvent): Boolean =
    try {
      super.dispatchTouchEvent(event)
    } catch (error: IllegalArgumentException) {
      if (error.message?.contains("pointerIndex") != true) throw error
      false
    }`;

/**
 * Android restarts the activity when a setting changes that `configChanges` doesn't contain, such as the text
 * size, or the display of a foldable phone. The app would then begin at its first screen, and Expo's camera and
 * folder pickers would stop working. React Native and Android's views adapt to these settings without a restart.
 */
const KEEP_AFTER_CHANGE_OF = [
  'colorMode',
  'density',
  'fontScale',
  'fontWeightAdjustment',
  'navigation',
  'touchscreen',
];

const changeCode = mod => {
  insertCode(mod, 'imports', {before: /^import android/}, IMPORTS);
  insertCode(mod, 'old intent', {before: /super\.onCreate\(/}, IGNORE_OLD_INTENT);
  insertCode(mod, 'launch screen', {after: /super\.onCreate\(/}, END_LAUNCH_SCREEN);
  insertCode(mod, 'functions', {before: /^\}/}, FUNCTIONS);
  return mod;
};

const changeManifest = mod => {
  const {$} = AndroidConfig.Manifest.getMainActivityOrThrow(mod.modResults);
  const known = $['android:configChanges']?.split('|') ?? [];
  $['android:configChanges'] = [...new Set([...known, ...KEEP_AFTER_CHANGE_OF])].join('|');
  return mod;
};

module.exports = config => withAndroidManifest(withMainActivity(config, changeCode), changeManifest);
