import {fieldsOf, objectsOf} from '@/lib/fromOthers';
import {BotClientService} from '@/store/assistant/BotClientService';
import {SearchResultTiles, SectionResultTiles, type ResultAppearance} from './SearchResultTiles';

const kind = (id: string, group: string, look: string, section: string, tab = section) => ({
  id,
  /** Under this name an answer has the results, and their count. */
  group,
  look,
  section,
  tab,
  Tiles: id === 'faqs' ? SearchResultTiles : SectionResultTiles,
});

/** What the bot's own search finds, in the order in which it is shown. */
const KINDS = [
  kind('faqs', 'faq', 'faq', 'FAQs'),
  kind('web', 'web', 'page', 'WEB'),
  kind('files', 'file', 'document', 'Files'),
  kind('data', 'data', 'structuredData', 'DATA', 'Data'),
];
const HIDDEN = ['grid', 'carousel'];

/** The kinds of results to show, each with the look that the bot's server wants for it. */
export function shownResultKinds() {
  const settings = BotClientService.botClient.getResultViewSettings();
  const search = objectsOf<{interface?: string}>(settings)?.find(one => one.interface === 'search');
  const looks = objectsOf<ResultAppearance>(fieldsOf(search).appearance) ?? [];
  return KINDS.map(({look, ...one}) => ({...one, appearance: looks.find(({type}) => type === look)})).filter(
    ({appearance}) => !HIDDEN.includes(fieldsOf(appearance?.template).type),
  );
}
