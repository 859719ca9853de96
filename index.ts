import {registerRootComponent} from 'expo';
import '@/platform/bootScreen';
import {startedInPhoneFrame} from '@/platform/phoneFrame';

function start() {
  if (__DEV__ && globalThis.location?.search.includes('gallery')) {
    return registerRootComponent(require('@/screens/gallery/GalleryScreen').GalleryScreen);
  }
  const {AppRoot} = require('@/navigation/AppRoot');
  const {NotificationService} =
    require('@/navigation/push/NotificationService') as typeof import('@/navigation/push/NotificationService');
  const {handlePush} =
    require('@/platform/pushNotifications') as typeof import('@/platform/pushNotifications');
  handlePush(message => new NotificationService().localNotif(message));
  registerRootComponent(AppRoot);
}

if (!startedInPhoneFrame()) start();
