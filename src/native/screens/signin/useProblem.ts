import {useState} from 'react';
import {t} from '@/i18n';
import {showAlert} from '@/platform/alert';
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
    /** The state of one field, for the element that shows it. */
    field(name: string, value: string, set: (text: string) => void) {
      const isWrong = problem?.field === name;
      return {
        value,
        onChange(text: string) {
          if (isWrong) setProblem(undefined);
          set(text);
        },
        problem: isWrong ? t(problem.text) : undefined,
      };
    },
  };
}
