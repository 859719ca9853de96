import {decode} from 'he';
import {useEffect, useRef, useState} from 'react';
import {askWhose} from '@/components/useDraft';
import type {Boards} from '@/database';
import {dismissKeyboard} from '@/platform/dismissKeyboard';

type Texts = Pick<Boards, 'name' | 'desc'>;
type Outcome = 'saved' | 'refused' | 'unanswered';
type Send = (texts: Partial<Texts>, onEnd: (outcome: Outcome) => void) => void;

const FIELDS = ['name', 'desc'] as const;
const LABELS = {name: 'Name', desc: 'Description'};

const textsOf = (board?: Texts): Texts => ({
  name: decode(board?.name ?? ''),
  desc: decode(board?.desc ?? ''),
});

/**
 * The name and description of a room or group while they are edited. A text that others change shows at once, but never
 * in place of one that was typed here and isn't saved yet: the user is asked which of the two is to stay.
 */
export function useBoardTexts(board: Texts | undefined, send: Send, {isNameRequired = false} = {}) {
  const stored = textsOf(board);
  const [texts, setTexts] = useState(stored);
  /** What the server hasn't taken yet. */
  const typed = useRef<Partial<Texts>>({}).current;
  /** What stood there when the user began, and what was sent since: anything else is somebody else's. */
  const known = useRef<Record<keyof Texts, string[]>>({name: [], desc: []}).current;
  // A save comes later, or when the screen has gone.
  const latest = useRef({stored, send});
  latest.current = {stored, send};

  const show = (change: Partial<Texts>) => setTexts(now => ({...now, ...change}));
  // Each only when it has changed itself: a room changes with every post.
  useEffect(() => {
    if (typed.name === undefined) show({name: stored.name});
  }, [stored.name, typed]);
  useEffect(() => {
    if (typed.desc === undefined) show({desc: stored.desc});
  }, [stored.desc, typed]);

  const takeStored = (field: keyof Texts) => {
    delete typed[field];
    show({[field]: latest.current.stored[field]});
  };
  const save = () => {
    const {stored: theirs, send: sendNow} = latest.current;
    if (isNameRequired && typed.name === '') takeStored('name');
    const fields = FIELDS.filter(field => typed[field] !== undefined);
    if (!fields.length) return;

    const isDisputed = (field: keyof Texts) =>
      theirs[field] !== typed[field] && !known[field].includes(theirs[field]);
    const disputed = fields.filter(isDisputed);
    if (disputed.length) {
      const parts = disputed.map(field => ({label: LABELS[field], text: (one: Texts) => one[field]}));
      askWhose(theirs.name, parts, {...theirs, ...typed}, theirs, winner => {
        for (const field of disputed) {
          if (winner === 'theirs') takeStored(field);
          else known[field].push(theirs[field]);
        }
        save();
      });
      return;
    }

    const sent = {...typed};
    for (const field of fields) known[field].push(sent[field]!);
    sendNow(sent, outcome => {
      // Without an answer the text stays, to be sent with the next one.
      if (outcome === 'unanswered') return;
      for (const field of fields) {
        if (sent[field] !== typed[field]) continue; // typed on meanwhile
        if (outcome === 'refused') takeStored(field);
        else delete typed[field];
      }
    });
  };

  const type = (change: Partial<Texts>) => {
    for (const field of FIELDS) {
      const isNew = change[field] !== undefined && typed[field] === undefined;
      // The last one sent may still be on its way back.
      if (isNew) known[field] = [latest.current.stored[field], ...known[field].slice(-1)];
    }
    Object.assign(typed, change);
    show(change);
  };

  const saveLatest = useRef(save);
  useEffect(() => {
    saveLatest.current = save;
  });
  // A screen that closes under the keyboard takes the field away before it can lose the focus.
  useEffect(() => () => saveLatest.current(), []);

  const end = () => {
    dismissKeyboard();
    save();
  };
  return {...texts, type, end};
}
