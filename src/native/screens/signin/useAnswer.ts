import {useCallback, useState} from 'react';
import {t} from '@/i18n';
import {nothing} from '@/lib/empty';
import {textOf} from '@/lib/fromOthers';
import {showAlert} from '@/platform/alert';
import type {Answer, OnAnswer} from '@/store/actions/login';
import type {AppAction} from '@/store/reducer';
import {dispatch} from '@/store/storeRef';

/** What some of the server's refusals mean to a person. */
const MEANINGS: Record<string, string> = {
  INVALID_CREDENTIALS: 'Sorry! You need to enter an existing email address.',
};

export const SOMETHING_WRONG = 'Something went wrong.';

export const isFailure = ({status, data}: Answer) => !status || !!data?.errors;

/** Tells why it has failed. That the server can't be reached, the app tells by itself. */
export function tellFailure({data}: Answer) {
  if (data === undefined) return;
  const text = textOf(data?.errors?.[0]?.msg) || t(SOMETHING_WRONG);
  showAlert(MEANINGS[text] ?? text);
}

/** Never comes when a newer request of its kind has taken the place of this one. */
export const answerTo = (request: (callback: OnAnswer) => AppAction) =>
  new Promise<Answer>(resolve => dispatch(request(resolve)));

/** Waits for the answer to what a button has asked: a refusal is told, a success handed on. */
export function useAnswer() {
  const [isWaiting, setWaiting] = useState(false);
  const ask = useCallback((send: (callback: OnAnswer) => void, onSuccess: (data: any) => void = nothing) => {
    setWaiting(true);
    send(answer => {
      setWaiting(false);
      if (isFailure(answer)) tellFailure(answer);
      else onSuccess(answer.data);
    });
  }, []);
  return {isWaiting, ask};
}
