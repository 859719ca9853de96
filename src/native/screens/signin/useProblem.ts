import {useState} from 'react';
import {t} from '@/i18n';
import {showToast} from '@/lib/toast';
import {showAlert} from '@/platform/alert';
import type {Answer} from '@/store/actions/account';
import type {Problem} from './checks';

/** What the user has to put right in a form: told once, then marked at the field until it is changed. */
export function useProblem() {
  const [problem, setProblem] = useState<Problem>();
  return {
    /** Whether the form may be sent. */
    accept(found: Problem | undefined): boolean {
      setProblem(found);
      if (found) showAlert(t(found.text));
      return !found;
    },
    of: (field: string) => (problem?.field === field ? t(problem.text) : undefined),
    /** A setter that also takes the field's mark away. */
    clearing: (field: string, set: (text: string) => void) => (text: string) => {
      if (problem?.field === field) setProblem(undefined);
      set(text);
    },
  };
}

/** Tells why the server has refused, or that it can't be reached. */
export function tellFailure({data}: Answer) {
  const text = data?.errors?.[0]?.msg;
  if (text) showAlert(text);
  else if (!data) showToast(t('Operation failed due to network failure.'));
}
