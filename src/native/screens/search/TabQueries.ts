import {getUserId} from '@/lib/currentUser';
import {objectsOf} from '@/lib/fromOthers';
import {BotClientService} from '@/store/assistant/BotClientService';
import type {SearchQuery, SearchResultEvent} from '@/store/assistant/SearchSDKClient';
import type {FilterRuleGroup} from './filter/filterRules';
import type {SearchSort, SortTerm, TabKey} from './searchTabs';
import type {TabFacetBucket} from '@/store/assistant/searchTypes';

type Asked = Pick<SearchQuery, 'query' | 'filter' | 'sort' | 'metaFilter'>;

const contains = (fieldName: string, value = ''): FilterRuleGroup['rules'][number] => ({
  fieldName,
  fieldValue: [value],
  operator: 'contains',
});

/** The filters for an empty search box: the user's own tasks, and only boards among the files. */
const EMPTY_QUERY: Partial<Record<TabKey, () => FilterRuleGroup['rules']>> = {
  task: () => [contains('from', getUserId()), contains('to', getUserId())],
  file: () => [contains('type', 'board')],
};

/** Sends the searches of all tabs, and recognises the responses to them. */
export class TabQueries {
  readonly sortOrder: Partial<Record<TabKey, SearchSort>> = {};
  readonly tabFilters: Partial<Record<TabKey, FilterRuleGroup[] | null>> = {};
  /**
   * The latest search of each tab. Each response returns the `filter` object of its search, which identifies
   * the search.
   */
  private readonly asked = new Map<TabKey, Asked>();
  /** The text of the latest search in any tab. */
  private text?: string;
  private counts?: {text: string; tabs?: TabFacetBucket[]};

  /** `readText` returns the text in the search box. */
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

  /** Returns the text of the tab's latest search. */
  textAsked = (key: TabKey) => this.asked.get(key)?.query;

  /**
   * Returns the number of results in each tab, updated with this response. Ignores responses to an older
   * text.
   */
  countsAfter(event: SearchResultEvent): TabFacetBucket[] | undefined {
    const text = this.textAsked(event.key as TabKey);
    if (event.data && this.isAnswer(event) && text !== undefined && text === this.text) {
      const known = this.counts?.text === text ? this.counts.tabs : undefined;
      this.counts = {text, tabs: countsAfter(known, event)};
    }
    return this.counts?.tabs;
  }

  /**
   * Whether this is the response to the latest search of its tab. Other responses belong to an outdated
   * search or to another screen.
   */
  isAnswer = ({key, filter}: Pick<SearchResultEvent, 'key' | 'filter'>) =>
    !!filter && filter === this.asked.get(key as TabKey)?.filter;
}

/**
 * The first response to a text contains the counts of all tabs. Later responses, which may be sorted or
 * filtered, update only the count of their own tab.
 */
function countsAfter(
  counts: TabFacetBucket[] | undefined,
  {data, filter, pageNumber}: SearchResultEvent,
): TabFacetBucket[] | undefined {
  const facet = data?.template?.tabFacet;
  const received = objectsOf<TabFacetBucket>(facet?.buckets);
  const known = counts ?? received;
  const key = filter?.facetValue[0];
  if (!key || pageNumber > 0) return known;
  if (facet && !received) return undefined;
  const own = received?.find(bucket => bucket.key === key);
  if (own && !known?.some(bucket => bucket.key === key)) return [...(known ?? []), own];
  return known?.map(bucket => (bucket.key === key ? (own ?? {key}) : bucket));
}
