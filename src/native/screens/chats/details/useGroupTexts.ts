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
  const texts: Texts = {name: board?.name ?? '', desc: board?.desc ?? '', ...typed};
  const isModified = useRef(false);

  const save = () => {
    if (!board) return;
    const forgetSaved = (now: Partial<Texts>) =>
      Object.fromEntries(
        Object.entries(now).filter(([field, text]) => text !== texts[field as keyof Texts]),
      ) as Partial<Texts>;
    dispatch(
      threadActions.groupNameChange({id: board._id}, texts, outcome => {
        if (outcome === 'done') setTyped(forgetSaved);
      }),
    );
    dismissKeyboard();
  };

  const saveLatest = useRef(save);
  useEffect(() => {
    saveLatest.current = save;
  });
  // A screen that closes under the keyboard takes the field away before it can lose the focus.
  useEffect(
    () => () => {
      if (isModified.current) saveLatest.current();
    },
    [],
  );

  const type = (change: Partial<Texts>) => {
    isModified.current = true;
    setTyped(now => ({...now, ...change}));
  };
  return {...texts, type, save};
}
