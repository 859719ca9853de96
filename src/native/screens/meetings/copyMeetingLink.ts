import {showToast} from '@/lib/toast';
import {copyText} from '@/platform/clipboard';

export async function copyMeetingLink(link = '') {
  if (await copyText(link)) showToast('Copied', 'short', 'bottom');
}
