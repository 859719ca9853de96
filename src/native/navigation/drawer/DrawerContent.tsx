import type {DrawerContentComponentProps} from '@react-navigation/drawer';

export const DrawerContent = (_: DrawerContentComponentProps) => null;
