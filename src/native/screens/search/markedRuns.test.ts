import {markedRuns} from './markedRuns';

const shown = (html?: string) =>
  markedRuns(html)
    .map(({text, isMarked}) => (isMarked ? `[${text}]` : text))
    .join('');

test.each([
  ['R&amp;D <span class="highlightText">road</span>map', 'R&D [road]map'],
  ['&lt;b&gt;All&lt;/b&gt; of &lt;span class="highlightText"&gt;it&lt;/span&gt;', 'All of [it]'],
  ['<b>https://a.test/?id=1&region=EU</b>', 'https://a.test/?id=1&region=EU'],
  ['if a &lt; b then 100%', 'if a < b then 100%'],
  ['<p>One</p><p>two</p><script>alert(1)</script>', 'One two '],
  [undefined, ''],
])('the result %s is shown as "%s"', (html, text) => expect(shown(html)).toBe(text));
