import {fieldsOf, textOf, type Fields} from '@/lib/fromOthers';

export interface TextRun {
  text: string;
  /** The full record from the bot's server, if this part of the text is a choice. */
  choice?: Fields;
}

/** Replaces several spaces or line breaks in a row by one space. */
const cleanText = (text: string) => text.replace(/\s{2,}/g, ' ').trim();

const CODE = /^([^\S\n]*```[^]*?^[^\S\n]*```)/m;
/** Removes unneeded spaces and empty lines from a Markdown text. Indentation and code blocks stay. */
export const tidyText = (text: string) =>
  text
    .split(CODE)
    .map((part, index) => (index % 2 ? part : tidyLines(part)))
    .join('')
    .trim();
const tidyLines = (text: string) =>
  text
    .replace(/[^\S\n]+$/gm, '')
    .replace(/(\S)[^\S\n]+/g, '$1 ')
    .replace(/\n{3,}/g, '\n\n');

function readChoice(segment: string): Fields | undefined {
  if (!segment.includes('{')) return undefined;
  try {
    return JSON.parse(segment);
  } catch {
    return undefined;
  }
}

/** Splits an answer into plain texts and choices. Each choice is a JSON record between two "%%" marks. */
export function quickReplyRuns(text: string): TextRun[] {
  const cleaned = cleanText(text);
  if (!cleaned) return [];
  let isBeforeStop = true;
  return `${cleaned} `.split('%%').map(segment => {
    const choice = readChoice(segment);
    const isFirst = isBeforeStop && segment.includes('.');
    if (isFirst) isBeforeStop = false;
    if (choice) {
      const {title, postback} = fieldsOf(choice);
      return {text: textOf(title) || textOf(postback) || '', choice};
    }
    return {text: isFirst ? segment.replace('.', '. ') : segment};
  });
}
