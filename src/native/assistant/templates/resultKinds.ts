import {fieldsOf, objectsOf} from '@/lib/fromOthers';
import {BotClientService} from '@/store/assistant/BotClientService';
import {SearchResultTiles, SectionResultTiles, type ResultAppearance} from './SearchResultTiles';

const kind = (id: string, group: string, look: string, section: string, tab = section) => ({
  id,
  /** The key of these results in an answer. The list with the numbers of results uses the same keys. */
  group,
  look,
  section,
  tab,
  Tiles: id === 'faqs' ? SearchResultTiles : SectionResultTiles,
});

/** The kinds of results that the bot's search finds, in display order. */
const KINDS = [
  kind('faqs', 'faq', 'faq', 'FAQs'),
  kind('web', 'web', 'page', 'WEB'),
  kind('files', 'file', 'document', 'Files'),
  kind('data', 'data', 'structuredData', 'DATA', 'Data'),
];
const HIDDEN = ['grid', 'carousel'];

/** Returns the kinds of results to show, each with the appearance that the bot's server has set. */
export function shownResultKinds() {
  const settings = BotClientService.botClient.getResultViewSettings();
  const search = objectsOf<{interface?: string}>(settings)?.find(one => one.interface === 'search');
  const looks = objectsOf<ResultAppearance>(fieldsOf(search).appearance) ?? [];
  return KINDS.map(({look, ...one}) => ({...one, appearance: looks.find(({type}) => type === look)})).filter(
    ({appearance}) => !HIDDEN.includes(fieldsOf(appearance?.template).type),
  );
}
