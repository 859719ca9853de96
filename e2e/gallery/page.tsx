import {registerRootComponent} from 'expo';
import {GalleryScreen} from '../../src/native/screens/gallery/GalleryScreen';

registerRootComponent(() => <GalleryScreen initial="Sheets" />);
