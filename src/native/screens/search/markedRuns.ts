import {Parser} from 'htmlparser2';
import {decode} from '@/lib/htmlEntities';

export interface Run {
  text: string;
  /** Whether this text matches the search, so that it can be highlighted. */
  isMarked: boolean;
}

const BREAKS = new Set(['br', 'p', 'div', 'li', 'tr', 'h1', 'h2', 'h3', 'h4', 'h5', 'h6']);
const HIDDEN = new Set(['script', 'style', 'title', 'head', 'template']);

/** Returns the text of a search result without formatting. */
export const unmarked = (html: string | undefined) =>
  markedRuns(html)
    .map(({text}) => text)
    .join('');

/**
 * Splits the HTML of a search result into plain and highlighted text. All other formatting is removed,
 * because a result has only a few lines.
 */
export function markedRuns(html: string | undefined): Run[] {
  const given = html ?? '';
  // Some texts arrive with escaped tags.
  const source = /&lt;\/\w+&gt;/.test(given) ? decode(given) : given;
  const runs: Run[] = [];
  let marked = 0;
  let hidden = 0;
  const open: ('marked' | 'hidden' | undefined)[] = [];
  const add = (text: string) => {
    const last = runs.at(-1);
    const words = text.replace(/\s+/g, ' ');
    const fitting = !last || last.text.endsWith(' ') ? words.trimStart() : words;
    if (!fitting) return;
    if (last && last.isMarked === marked > 0) last.text += fitting;
    else runs.push({text: fitting, isMarked: marked > 0});
  };
  const parser = new Parser(
    {
      onopentag(name, {class: names = ''}) {
        const kind = HIDDEN.has(name)
          ? 'hidden'
          : names.split(' ').includes('highlightText')
            ? 'marked'
            : undefined;
        open.push(kind);
        if (kind === 'hidden') hidden++;
        if (kind === 'marked') marked++;
        if (BREAKS.has(name)) add(' ');
      },
      ontext(text) {
        if (!hidden) add(decode(text));
      },
      onclosetag(name) {
        const kind = open.pop();
        if (kind === 'hidden') hidden--;
        if (kind === 'marked') marked--;
        if (BREAKS.has(name)) add(' ');
      },
    },
    {decodeEntities: false},
  );
  parser.write(source);
  parser.end();
  return runs;
}
