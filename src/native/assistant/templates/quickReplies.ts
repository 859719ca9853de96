import {fieldsOf, textOf, type Fields} from '@/lib/fromOthers';

export interface TextRun {
  text: string;
  /** Of a choice: what the bot's server wrote, whole. */
  choice?: Fields;
}

/** Longer runs of blanks and line breaks become one blank. */
export const cleanText = (text: string) => text.replace(/\s{2,}/g, ' ').trim();

const CODE = /^([^\S\n]*```[^]*?^[^\S\n]*```)/m;
/**
 * The same within lines, which stay; so do the blanks before them, which tell what stands below what, and one empty line
 * between them. Code is left alone.
 */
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

/** An answer with choices inside, each a record between two "%%" marks. */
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
