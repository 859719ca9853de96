import {showToast} from '@/lib/toast';
import {copyText} from '@/platform/clipboard';

export async function copyAndTell(text: string, message: string) {
  if (await copyText(text)) showToast(message);
}
export const copyEmail = (address: string) =>
  copyAndTell(address, 'Discussion email address copied to clipboard');
