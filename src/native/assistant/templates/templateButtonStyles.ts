import {StyleSheet} from 'react-native';

const styles = StyleSheet.create({
  pbutton: {backgroundColor: '#0D6EFD'},
  pbutton_text: {color: '#FFFFFF'},
  sbutton: {backgroundColor: '#FFFFFF', borderWidth: 1, borderColor: '#BDC1C6'},
  sbutton_text: {color: '#202124'},
});

/** Returns the styles for the class that the bot's server has given to a button. */
export const templateButtonStyles = (buttonClass: unknown) =>
  buttonClass === 'p-button'
    ? {box: styles.pbutton, text: styles.pbutton_text}
    : {box: styles.sbutton, text: styles.sbutton_text};
