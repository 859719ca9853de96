import {decode} from 'he';
import {useEffect, useRef, useState} from 'react';
import {useDispatch} from 'react-redux';
import type {Boards} from '@/database';
import {dismissKeyboard} from '@/platform/dismissKeyboard';
import {threadActions} from '@/store/actions/threadList';

type Texts = Pick<Boards, 'name' | 'desc'>;

/**
 * A group's name and description while they are edited. What others make of them shows at once, but never in place of a
 * text that isn't saved yet.
 */
export function useGroupTexts(board?: Boards) {
  const dispatch = useDispatch();
  const [typed, setTyped] = useState<Partial<Texts>>({});
  const texts: Texts = {name: decode(board?.name ?? ''), desc: decode(board?.desc ?? ''), ...typed};

  const save = () => {
    dismissKeyboard();
    if (!board || !Object.keys(typed).length) return;
    const forgetSaved = (now: Partial<Texts>) =>
      Object.fromEntries(
        Object.entries(now).filter(([field, text]) => text !== typed[field as keyof Texts]),
      ) as Partial<Texts>;
    dispatch(
      threadActions.groupNameChange({id: board._id}, typed, outcome => {
        if (outcome === 'done') setTyped(forgetSaved);
      }),
    );
  };

  const saveLatest = useRef(save);
  useEffect(() => {
    saveLatest.current = save;
  });
  // A screen that closes under the keyboard takes the field away before it can lose the focus.
  useEffect(() => () => saveLatest.current(), []);

  const type = (change: Partial<Texts>) => setTyped(now => ({...now, ...change}));
  return {...texts, type, save};
}
