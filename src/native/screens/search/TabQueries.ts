import {getUserId} from '@/lib/currentUser';
import {objectsOf} from '@/lib/fromOthers';
import {BotClientService} from '@/store/assistant/BotClientService';
import type {SearchQuery, SearchResultEvent} from '@/store/assistant/SearchSDKClient';
import type {FilterRuleGroup} from './filter/filterRules';
import type {SearchSort, SortTerm, TabKey} from './searchTabs';
import type {TabFacetBucket} from './searchTypes';

type Asked = Pick<SearchQuery, 'query' | 'filter' | 'sort' | 'metaFilter'>;

const contains = (fieldName: string, value = ''): FilterRuleGroup['rules'][number] => ({
  fieldName,
  fieldValue: [value],
  operator: 'contains',
});

/** What a tab shows while the search box is empty: one's own tasks, boards alone among the files. */
const EMPTY_QUERY: Partial<Record<TabKey, () => FilterRuleGroup['rules']>> = {
  task: () => [contains('from', getUserId()), contains('to', getUserId())],
  file: () => [contains('type', 'board')],
};

/** Turns what the tabs ask for into searches, and knows which answers are theirs. */
export class TabQueries {
  readonly sortOrder: Partial<Record<TabKey, SearchSort>> = {};
  readonly tabFilters: Partial<Record<TabKey, FilterRuleGroup[] | null>> = {};
  /** Each search has a filter record of its own, which comes back with its answers. */
  private readonly asked = new Map<TabKey, Asked>();
  /** The latest text that was searched, in whichever tab. */
  private text?: string;
  private counts?: {text: string; tabs?: TabFacetBucket[]};

  /** Given what stands in the search box. */
  constructor(private readonly readText: () => string) {}

  searchAction = (
    key: TabKey,
    sort: readonly SortTerm[] | null = null,
    pageNumber = 0,
    metaFilter: FilterRuleGroup[] | null = null,
    nextPageToken: string | null = null,
    skipDefaults = false,
  ) => {
    const isFurther = pageNumber > 0 || nextPageToken !== null;
    const query = (isFurther && this.asked.get(key)) || this.firstPage(key, sort, metaFilter, skipDefaults);
    BotClientService.botClient.searchSDK.getLiveSearchResults({
      ...query,
      key,
      isLiveSearch: false,
      pageNumber,
      nextPageToken: nextPageToken ?? undefined,
    });
  };

  private firstPage(
    key: TabKey,
    sort: readonly SortTerm[] | null,
    metaFilter: FilterRuleGroup[] | null,
    skipDefaults: boolean,
  ): Asked {
    const query = this.readText();
    const chosen = this.sortOrder[key];
    let order = chosen ? chosen.order : sort;
    let groups = metaFilter;
    if (!query && !skipDefaults) {
      const rules = EMPTY_QUERY[key]?.();
      if (rules) groups = [{condition: 'OR', rules}];
      order = [{fieldName: 'cOn', order: 'desc'}];
    }
    const asked = {
      query,
      filter: {fieldName: 'PVTabFacet', facetValue: [key]},
      sort: order ? [...order] : undefined,
      metaFilter: this.tabFilters[key] ?? groups ?? undefined,
    };
    this.asked.set(key, asked);
    this.text = query;
    return asked;
  }

  /** The text of the tab's last search. */
  textAsked = (key: TabKey) => this.asked.get(key)?.query;

  /** How much each tab has, after one more answer; answers to an older text change nothing. */
  countsAfter(event: SearchResultEvent): TabFacetBucket[] | undefined {
    const text = this.textAsked(event.key as TabKey);
    if (event.data && this.isAnswer(event) && text !== undefined && text === this.text) {
      const known = this.counts?.text === text ? this.counts.tabs : undefined;
      this.counts = {text, tabs: countsAfter(known, event)};
    }
    return this.counts?.tabs;
  }

  /** Other answers are to searches that have since given way, or that another screen has made. */
  isAnswer = ({key, filter}: Pick<SearchResultEvent, 'key' | 'filter'>) =>
    !!filter && filter === this.asked.get(key as TabKey)?.filter;
}

/** The first answer to a text tells for all tabs; later ones, in another order or filtered, only for their own. */
function countsAfter(
  counts: TabFacetBucket[] | undefined,
  {data, filter, pageNumber}: SearchResultEvent,
): TabFacetBucket[] | undefined {
  const facet = data.template?.tabFacet;
  const received = objectsOf<TabFacetBucket>(facet?.buckets);
  const known = counts ?? received;
  const key = filter?.facetValue[0];
  if (!key || pageNumber > 0) return known;
  if (facet && !received) return undefined;
  const own = received?.find(bucket => bucket.key === key);
  if (own && !known?.some(bucket => bucket.key === key)) return [...(known ?? []), own];
  return known?.map(bucket => (bucket.key === key ? (own ?? {key}) : bucket));
}
