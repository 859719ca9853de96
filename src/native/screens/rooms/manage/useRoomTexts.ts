import {decode} from 'he';
import {useEffect, useRef, useState} from 'react';
import {useDispatch} from 'react-redux';
import type {Boards} from '@/database';
import {showToast} from '@/lib/toast';
import {dismissKeyboard} from '@/platform/dismissKeyboard';
import {discussionActions} from '@/store/actions/discussion';

type Texts = Pick<Boards, 'name' | 'desc'>;
const FIELDS = ['name', 'desc'] as const;

const textsOf = ({name, desc}: Boards): Texts => ({name: decode(name), desc: decode(desc)});

/**
 * A room's name and description while they are edited. A text that others change shows at once, but never in place of
 * one that was typed here and isn't saved yet.
 */
export function useRoomTexts(room: Boards) {
  const dispatch = useDispatch();
  const [texts, setTexts] = useState(() => textsOf(room));
  /** What the server hasn't taken yet. */
  const typed = useRef<Partial<Texts>>({}).current;

  const stored = textsOf(room);
  const show = (change: Partial<Texts>) => setTexts(now => ({...now, ...change}));
  // Each only when it has changed itself: the room changes with every post.
  useEffect(() => {
    if (typed.name === undefined) show({name: stored.name});
  }, [stored.name, typed]);
  useEffect(() => {
    if (typed.desc === undefined) show({desc: stored.desc});
  }, [stored.desc, typed]);

  const save = () => {
    if (typed.name === '') {
      // A room can't go without one.
      delete typed.name;
      show({name: stored.name});
    }
    const sent = {...typed};
    if (!Object.keys(sent).length) return;
    const answered = (isSaved: boolean, refusal?: unknown) => {
      // Without an answer the text stays, to be sent with the next one.
      if (!isSaved && !refusal) return;
      for (const field of FIELDS) {
        if (sent[field] === undefined || sent[field] !== typed[field]) continue; // typed on meanwhile
        delete typed[field];
        if (!isSaved) show({[field]: stored[field]});
      }
    };
    dispatch(
      discussionActions.updateDiscussion({wsId: room.wsId, rId: room._id}, sent, false, undefined, answered),
    );
  };

  const type = (change: Partial<Texts>) => {
    Object.assign(typed, change);
    show(change);
  };
  const endName = () => {
    if (texts.name === '') showToast('Discussion title is required.');
    endDescription();
  };
  const endDescription = () => {
    dismissKeyboard();
    save();
  };

  const saveLatest = useRef(save);
  useEffect(() => {
    saveLatest.current = save;
  });
  // A screen that closes under the keyboard takes the field away before it can lose the focus.
  useEffect(() => () => saveLatest.current(), []);

  return {...texts, type, endName, endDescription};
}
