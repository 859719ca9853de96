import {copyText} from '@/platform/clipboard';
import {platformToast} from '@/platform/toast';

export async function copyAndTell(text: string, message: string) {
  if (await copyText(text)) platformToast.show(message);
}
export const copyEmail = (address: string) =>
  copyAndTell(address, 'Discussion email address copied to clipboard');
