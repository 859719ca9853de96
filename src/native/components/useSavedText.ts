import {useEffect, useRef, useState} from 'react';
import {askWhose} from './useDraft';

const PAUSE_MS = 400;

/**
 * A text box that saves itself after each pause in typing, also when its screen is left before. What is stored
 * replaces the text only while nothing is typed there, also after the server has refused one; where others have changed
 * it meanwhile, the user is asked. A required text is never saved empty.
 */
export function useSavedText(
  label: string,
  stored: string,
  save: (text: string, onRefused: () => void) => void,
  {isRequired = false} = {},
) {
  const [value, setValue] = useState(stored);
  const latest = useRef({stored, save});
  latest.current = {stored, save};
  const edit = useRef({
    text: stored,
    isFocused: false,
    isTyped: false,
    /** What it was made of. */
    before: stored,
    /** What was saved on the way: the server still repeats it when the user has long typed on. */
    sent: new Set<string>(),
    timer: undefined as ReturnType<typeof setTimeout> | undefined,
  }).current;

  const show = (text: string) => {
    edit.isTyped = false;
    edit.sent.clear();
    edit.text = text;
    setValue(text);
  };
  useEffect(() => {
    if ((edit.isFocused && edit.isTyped) || edit.timer || (edit.sent.has(stored) && stored !== value)) return;
    show(stored);
    // eslint-disable-next-line react-hooks/exhaustive-deps -- only a change of what is stored counts
  }, [stored]);

  const isOfOthers = (text: string) => text !== edit.before && !edit.sent.has(text);
  const saveNow = () => {
    const {text} = edit;
    const theirs = latest.current.stored;
    if (theirs !== text && isOfOthers(theirs)) {
      askWhose('', [{label, text: version => version}], text, theirs, winner => {
        if (winner === 'theirs') {
          show(latest.current.stored);
          return;
        }
        edit.before = theirs;
        saveNow();
      });
      return;
    }
    edit.sent.add(text);
    latest.current.save(text, () => {
      if (edit.text !== text) return; // typed on meanwhile
      edit.isTyped = false;
      if (!edit.isFocused) show(latest.current.stored);
    });
  };

  return {
    value,
    onFocus: () => {
      edit.isFocused = true;
    },
    onBlur: () => {
      edit.isFocused = false;
      const isOvertaken = edit.sent.has(value) && isOfOthers(latest.current.stored);
      if (!edit.isTyped || isOvertaken || (isRequired && !value.trim())) show(latest.current.stored);
    },
    onChangeText: (text: string) => {
      if (!edit.isTyped) edit.before = latest.current.stored;
      edit.isTyped = true;
      edit.text = text;
      setValue(text);
      clearTimeout(edit.timer);
      edit.timer = undefined;
      if (isRequired && !text.trim()) return;
      edit.timer = setTimeout(() => {
        edit.timer = undefined;
        saveNow();
      }, PAUSE_MS);
    },
  };
}
