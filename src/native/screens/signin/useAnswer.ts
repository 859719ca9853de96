import {useState} from 'react';
import type {OnAnswer} from '@/store/actions/account';
import {tellFailure} from './useProblem';

/** Waits for the answer to what a button has asked: a refusal is told, a success handed on. */
export function useAnswer() {
  const [isBusy, setBusy] = useState(false);
  const ask = (send: (callback: OnAnswer) => void, onSuccess: (data: any) => void) => {
    setBusy(true);
    send(answer => {
      setBusy(false);
      if (!answer.status || answer.data?.errors) tellFailure(answer);
      else onSuccess(answer.data);
    });
  };
  return {isBusy, ask};
}
