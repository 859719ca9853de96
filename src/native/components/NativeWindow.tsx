import {Modal, type ModalProps} from 'react-native';
import {useNativeWindow} from './useNativeWindow';

/** A `Modal` that waits until iOS can show it. Without `visible`, it renders nothing. */
export function NativeWindow({visible, onShow, ...props}: Omit<ModalProps, 'onDismiss'>) {
  const window = useNativeWindow(!!visible);
  if (!window) return null;
  return (
    <Modal
      key={window.key}
      {...props}
      {...window.props}
      onShow={event => {
        window.props.onShow();
        onShow?.(event);
      }}
    />
  );
}
