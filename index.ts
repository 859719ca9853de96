import {registerRootComponent} from 'expo';
import {startedInPhoneFrame} from '@/platform/phoneFrame';

if (!startedInPhoneFrame()) {
  const openGallery = __DEV__ && globalThis.location?.search?.includes('gallery');
  registerRootComponent(
    __DEV__ && openGallery
      ? require('@/screens/gallery/GalleryScreen').GalleryScreen
      : require('@/navigation/AppRoot').AppRoot,
  );
}
