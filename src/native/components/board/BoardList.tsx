import {createRef, type ReactElement} from 'react';
import {FlatList, StyleSheet, View, type ViewToken} from 'react-native';
import type {Model} from '@nozbe/watermelondb';
import {emptyArray} from '@/lib/empty';
import type {Instant} from '@/lib/dates';
import {isWeb} from '@/platform/flags';
import {Boundary} from '../Boundary';
import {Loader} from '../Loader';
import {HeaderDateChangeTimeline} from '../message/DateChangeTimeline';
import {messageBubbleStyles} from '../message/messageBubbleStyles';
import {ZolvaReactComponent} from '../ZolvaReactComponent';
import {Timers} from '@/components/Timers';
import type {ItemWindow, Target} from './ItemWindow';
import {SearchFooter} from './Search';

export interface BoardRow {
  /** Survives the sending of what the row shows. */
  id: string;
}

/** The stored items of a board and the rows made of them. */
export interface RowSource<Row extends BoardRow> {
  readonly window: ItemWindow<Model & any>;
  /** They may not be drawn yet. */
  readonly rows: readonly Row[];
  /** Resolves when the rows tell of all that the window holds now. */
  settled(): Promise<void>;
}

/** What is special about a row at the moment. */
export interface RowMarks {
  /** The list has just gone to it. */
  isReached: boolean;
  /** The current hit of a search. */
  isHit: boolean;
  /** The unread items begin here. */
  isFirstUnread: boolean;
}

interface Props<Row extends BoardRow> {
  source: RowSource<Row>;
  /** The newest first; nothing before they are read. */
  rows?: readonly Row[];
  renderRow: (row: Row, marks: RowMarks) => ReactElement | null;
  /** Whatever else rows are drawn with: they are drawn again when it changes. */
  drawnWith?: string;
  /** A row without an item, such as that of a day, has none. */
  serverIdOf: (row: Row) => string | undefined;
  timeOf: (row: Row) => Instant | null | undefined;
  /** How many items are unread, and the time of the last one that the board knows of. */
  unreadCount?: number;
  openedAt?: number;
  /** The end of what is stored is near: the server may have more. */
  onOlder: () => void;
  onNewer?: () => void;
  hasOlder: boolean;
  isLoadingOlder: boolean;
  /** Stands over the oldest row, also when there is none. */
  beginning?: ReactElement;
  /** Stands in place of rows under a beginning. */
  empty?: ReactElement;
  isSearching?: boolean;
}

interface State {
  refreshing: boolean;
  /** Those that were unread when the list was opened, until a newer item comes. */
  unreadCount: number;
  headerCurrentDate?: Instant;
  showStickyHeader: boolean;
  reachedId: string;
  hits: readonly string[];
  hitIndex: number;
}

interface Jump {
  target: Target;
  viewPosition: number;
  tries: number;
}

export const PAGE = 40;
const FIRST_ROWS = 10;
const PAGE_AT_ITEM = 20;
/** How many rows before the end of what is shown more of it is read. */
const ROWS_AHEAD = 25;
const MOST_UNREAD_SHOWN = 200;
const MOST_TRIES = 8;
const FARTHEST_GLIDE = 30;
const HIGHLIGHT_MS = 2500;

const noSearch = {hits: emptyArray, hitIndex: 0};

const VIEWABILITY = {itemVisiblePercentThreshold: 90, minimumViewTime: 0, waitForInteraction: false};
const keyOf = ({id}: BoardRow) => id;
const dayText = (time?: Instant) => String(time && new Date(time).toDateString());

/** Always as high as the sign that somebody types, which shows there: so nothing jumps when it comes or goes. */
const typingSpace = <View style={{height: 36}} />;
/** Of one height with and without the loader: the list asks for more whenever its content gets longer at the end. */
const olderPage = (isLoading: boolean) => (
  <View style={styles.olderPage}>{isLoading && <Loader size="small" />}</View>
);

/** What was written in a chat, a room or under a post, the newest at the bottom. */
export class BoardList<Row extends BoardRow> extends ZolvaReactComponent<Props<Row>, State> {
  state: State = {
    refreshing: false,
    unreadCount: this.props.unreadCount ?? 0,
    showStickyHeader: false,
    reachedId: '',
    ...noSearch,
  };
  private list = createRef<FlatList<Row>>();
  private timers = new Timers<'unread' | 'highlight'>();
  private openedAt = this.props.openedAt ?? 0;
  private readonly mountedAt = Date.now();
  private searchText = '';
  private jump?: Jump;
  /** A browser keeps its place by rows that stay drawn, and below an item that was looked up many more come in. */
  private drawsAll = false;
  private lowestRow = 0;
  private visible = new Set<string>();

  componentDidMount() {
    const unread = Math.min(this.state.unreadCount, MOST_UNREAD_SHOWN);
    void this.showNewest(Math.max(PAGE, unread + ROWS_AHEAD));
  }

  componentDidUpdate(before: Props<Row>) {
    if (before.rows !== this.props.rows) {
      this.keepUnreadMark(!before.rows);
      // The newest may stand here alone until the server sends the others.
      const {unreadCount} = this.state;
      if (this.rows[unreadCount] && !before.rows?.[unreadCount]) this.goToUnreadSoon();
      void this.findHits();
    }
    if (this.props.unreadCount && !before.unreadCount) this.catchUp(this.props.unreadCount);
  }

  componentWillUnmount() {
    this.timers.end();
    super.componentWillUnmount();
  }

  private get window() {
    return this.props.source.window;
  }
  private get rows(): readonly Row[] {
    return this.props.rows ?? emptyArray;
  }

  showNewest = async (count = PAGE) => {
    this.drawsAll = false;
    await this.window.showNewest(count);
    await this.props.source.settled();
  };

  // Unread items

  private keepUnreadMark(isFirst: boolean) {
    const [newest] = this.window.items;
    const newestTime = newest ? this.window.timeOf(newest) : 0;
    if (isFirst) this.openedAt = Math.max(this.openedAt, newestTime);
    else if (this.state.unreadCount && this.window.isAtNewest && newestTime > this.openedAt) {
      this.setState({unreadCount: 0});
    }
  }

  /** The app was away, and hears only now what had come before the list was opened. */
  private catchUp(unreadCount: number) {
    const {openedAt = 0} = this.props;
    if (this.state.unreadCount || openedAt > this.mountedAt) return;
    this.openedAt = Math.max(this.openedAt, openedAt);
    this.setState({unreadCount});
    this.goToUnreadSoon();
  }

  goToUnreadSoon() {
    this.timers.after(1000, 'unread', () => {
      const {unreadCount, reachedId} = this.state;
      // Who reads elsewhere by now stays there: a wheel or a screen reader moves the list without dragging it.
      const hasMoved = this.lowestRow > 0;
      if (!unreadCount || reachedId || hasMoved || !this.rows[unreadCount]) return;
      this.list.current?.scrollToIndex({index: unreadCount, viewPosition: 1, animated: true});
    });
  }

  // Paging

  /** Shows more of what is stored at once, and has the server asked for what may be missing there. */
  private showOlder = () => {
    this.props.onOlder();
    void this.window.showOlder(PAGE);
  };
  private showNewer = () => {
    if (this.window.isAtNewest || this.jump) return;
    this.props.onNewer?.();
    void this.window.showNewer(PAGE);
  };
  private refresh = () => {
    this.setState({refreshing: true});
    this.timers.later(100, () => this.setState({refreshing: false}));
    this.props.onNewer?.();
  };

  // Going to items

  goIndex = async (index: number) => {
    this.jump = undefined;
    if (index === 0 && !this.window.isAtNewest) await this.showNewest();
    // A long way back would show nothing but empty space.
    const animated = this.lowestRow < FARTHEST_GLIDE;
    if (index === 0) this.list.current?.scrollToOffset({offset: 0, animated});
    else if (this.rows[index]) this.list.current?.scrollToIndex({index, animated: true});
  };

  /** Answers whether the item is stored. */
  async goTo(target: Target, delayMs = 0): Promise<boolean> {
    const jump: Jump = {target, viewPosition: 0.5, tries: 0};
    this.jump = jump;
    const {source} = this.props;
    if (!source.rows.some(this.fits(target))) {
      const item = await this.window.find(target).catch(() => undefined);
      if (item && this.jump === jump) {
        await this.window.showAround(item, PAGE_AT_ITEM);
        this.drawsAll ||= isWeb && !this.window.isAtNewest;
        await source.settled();
      }
    }
    if (this.jump !== jump) return true; // somebody wants to be elsewhere by now
    const row = source.rows.find(this.fits(target));
    if (!row) {
      this.jump = undefined;
      return false;
    }
    this.setState({reachedId: row.id});
    this.timers.after(HIGHLIGHT_MS, 'highlight', () => this.setState({reachedId: ''}));
    this.timers.later(delayMs, () => this.goOn(jump));
    return true;
  }

  private fits = (target: Target) => (row: Row) =>
    'id' in target ? row.id === target.id : this.props.serverIdOf(row) === target.serverId;

  /** Rows are measured as they are drawn, so the first try may end beside the row: it goes on until the row is seen. */
  private goOn(jump: Jump) {
    const index = this.rows.findIndex(this.fits(jump.target));
    if (this.jump !== jump) return;
    if (this.visible.has(this.rows[index]?.id) || jump.tries++ === MOST_TRIES) {
      this.jump = undefined;
      return;
    }
    const {viewPosition} = jump;
    if (index >= 0) this.list.current?.scrollToIndex({index, viewPosition, animated: false});
    this.timers.later(100, () => this.goOn(jump));
  }

  private scrollToIndexFailed = ({index, averageItemLength}: {index: number; averageItemLength: number}) => {
    if (this.jump) {
      this.list.current?.scrollToOffset({offset: averageItemLength * index, animated: false});
      return;
    }
    this.timers.later(100, () => {
      if (this.rows[index]) this.list.current?.scrollToIndex({index, viewPosition: 1, animated: true});
    });
  };

  private seen = ({viewableItems}: {viewableItems: ViewToken<Row>[]}) => {
    const last = viewableItems.at(-1);
    if (!last) return;
    this.lowestRow = viewableItems[0].index ?? 0;
    this.visible = new Set(viewableItems.map(({item}) => item.id));
    const headerCurrentDate = this.props.timeOf(last.item) ?? undefined;
    if (dayText(headerCurrentDate) !== dayText(this.state.headerCurrentDate))
      this.setState({headerCurrentDate});
    if ((last.index ?? 0) > this.rows.length - ROWS_AHEAD) void this.window.showOlder(PAGE);
  };
  private beginDrag = () => {
    this.timers.stop('unread');
    this.jump = undefined;
    this.setState({showStickyHeader: true});
  };
  private endDrag = () => this.setState({showStickyHeader: false});

  // Search

  /** Marks the newest item that holds the text, and goes to it if told to; without a text the search ends. */
  async search(text: string, goesThere = false) {
    this.searchText = text;
    this.setState({...noSearch, reachedId: ''});
    const hits = await this.findHits();
    if (goesThere && hits.length) this.showHit(hits, 0, 500);
  }
  /** What holds the text now. The current hit stays the current one. */
  private async findHits(): Promise<readonly string[]> {
    const text = this.searchText;
    if (!text) return emptyArray;
    const hits: readonly string[] = await this.window.search(text).catch(() => emptyArray);
    if (this.searchText !== text) return emptyArray;
    this.setState(before => ({hits, hitIndex: Math.max(hits.indexOf(before.hits[before.hitIndex]), 0)}));
    return hits;
  }
  private nextHit = (step: 0 | 1 | -1) => {
    const {hits, hitIndex} = this.state;
    if (hits[hitIndex + step]) this.showHit(hits, hitIndex + step);
  };
  goToHit = () => this.nextHit(0);
  private showHit(hits: readonly string[], hitIndex: number, delayMs = 0) {
    this.setState({hitIndex});
    void this.goTo({id: hits[hitIndex]}, delayMs);
  }

  // Drawing

  private get firstUnreadId() {
    const row = this.rows[this.state.unreadCount - 1];
    return row && this.props.serverIdOf(row) !== undefined ? row.id : undefined;
  }

  private renderItem = ({item}: {item: Row}) => {
    const {reachedId, hits, hitIndex} = this.state;
    const marks = {
      isReached: item.id === reachedId,
      isHit: item.id === hits[hitIndex],
      isFirstUnread: item.id === this.firstUnreadId,
    };
    return <Boundary>{this.props.renderRow(item, marks)}</Boundary>;
  };

  render() {
    const {rows, drawnWith, hasOlder, isLoadingOlder, beginning, empty, isSearching} = this.props;
    const {refreshing, reachedId, hits, hitIndex, showStickyHeader, headerCurrentDate} = this.state;
    return (
      <>
        <View style={styles.fill}>
          {(beginning || this.rows.length > 0) && (
            <FlatList
              ref={this.list}
              inverted
              data={rows}
              contentContainerStyle={beginning && styles.fromTop}
              extraData={[drawnWith, reachedId, hits[hitIndex], this.firstUnreadId].join()}
              keyExtractor={keyOf}
              renderItem={this.renderItem}
              initialNumToRender={this.drawsAll ? this.rows.length : FIRST_ROWS}
              windowSize={50}
              removeClippedSubviews
              keyboardDismissMode="on-drag"
              keyboardShouldPersistTaps="handled"
              onEndReached={this.showOlder}
              onEndReachedThreshold={0.1}
              onStartReached={this.showNewer}
              onStartReachedThreshold={2}
              refreshing={refreshing}
              // A browser has no such gesture, and draws the list wrongly when told of it.
              onRefresh={isWeb || !this.props.onNewer ? undefined : this.refresh}
              onScrollToIndexFailed={this.scrollToIndexFailed}
              onScrollBeginDrag={this.beginDrag}
              onScrollEndDrag={this.endDrag}
              viewabilityConfig={VIEWABILITY}
              onViewableItemsChanged={this.seen}
              maintainVisibleContentPosition={this.window.isAtNewest ? FOLLOWING : STAYING}
              ListHeaderComponent={typingSpace}
              ListEmptyComponent={empty}
              ListFooterComponent={
                <>
                  {beginning}
                  {hasOlder && olderPage(isLoadingOlder)}
                </>
              }
            />
          )}
          {showStickyHeader && headerCurrentDate !== undefined && this.rows.length > 5 && (
            <View style={[messageBubbleStyles.stickyDate, styles.untouchable]}>
              <HeaderDateChangeTimeline title={+new Date(headerCurrentDate)} />
            </View>
          )}
        </View>
        {isSearching && <SearchFooter index={hitIndex} count={hits.length} onStep={this.nextHit} />}
      </>
    );
  }
}

// What is read stays in its place when items come in below it; at the bottom, new ones show themselves.
const STAYING = {minIndexForVisible: 0};
const FOLLOWING = {minIndexForVisible: 0, autoscrollToTopThreshold: 60};

const styles = StyleSheet.create({
  fill: {flex: 1, backgroundColor: 'white'},
  // Upside down: under a beginning, what is short begins at the top.
  fromTop: {flexGrow: 1, justifyContent: 'flex-end'},
  olderPage: {height: 40, justifyContent: 'center'},
  untouchable: {pointerEvents: 'none'},
});
