import {createRef, type ReactElement} from 'react';
import {
  FlatList,
  StyleSheet,
  View,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  type ViewStyle,
  type ViewToken,
} from 'react-native';
import type {Model} from '@nozbe/watermelondb';
import {isFromServer, serverIdOf} from '@/database/operations/history';
import {emptyArray} from '@/lib/empty';
import type {Instant} from '@/lib/dates';
import {isWeb} from '@/platform/flags';
import {bringOnScreen, isOnScreen} from '@/platform/rowsOnScreen';
import {Boundary} from '../Boundary';
import {HeaderDateChangeTimeline} from '../message/DateChangeTimeline';
import {messageBubbleStyles} from '../message/messageBubbleStyles';
import {ZolvaReactComponent} from '../ZolvaReactComponent';
import {Timers} from '@/components/Timers';
import {FirstUnread} from './FirstUnread';
import {History, type AskForPage} from './History';
import type {ItemWindow, Target} from './ItemWindow';
import {MissingNewest, MissingPage} from './MissingPage';
import {tellNotOpened} from './openBoard';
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
  /** Whether the rows tell of all that the window holds now. */
  readonly isSettled: boolean;
  /** Resolves when they do; a moment later there may be more. */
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
  /** Has the server's pages stored. */
  askForPage: AskForPage;
  /** Of things to read: what can't be loaded. */
  what: 'messages' | 'posts' | 'comments';
  /** How many items are unread, and whether a row is one that can be. */
  unreadCount?: number;
  canBeUnread?: (row: Row) => boolean;
  /** The newest item is on screen, and nothing before it was left out. */
  onRead?: () => void;
  /** Stands over the oldest row, also when there is none. */
  beginning?: ReactElement;
  /** Stands in place of rows under a beginning. */
  empty?: ReactElement;
  isSearching?: boolean;
}

interface State {
  refreshing: boolean;
  /** The unread items begin with this row, until a newer item comes. */
  firstUnreadId?: string;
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

const PAGE = 40;
const FIRST_ROWS = 10;
const PAGE_AT_ITEM = 20;
/** How many rows before the end of what is shown more of it is read. */
const ROWS_AHEAD = 25;
const MOST_UNREAD_SHOWN = 60;
/** The newest item counts as seen when the list stands no further from its end. */
const NEAR_END = 40;
const UNREAD_AFTER_MS = 1000;
const MOST_TRIES = 30;
/** For how long after each change around it an item that was gone to is brought back on screen. */
const KEPT_MS = 2000;
const LOOK_AGAIN_MS = 100;
/** How long a stored item waits for what surrounds it. */
const SURROUNDINGS_MS = 2000;
const FARTHEST_GLIDE = 30;
const HIGHLIGHT_MS = 2500;

const noSearch = {hits: emptyArray, hitIndex: 0};

const VIEWABILITY = {itemVisiblePercentThreshold: 90, minimumViewTime: 0, waitForInteraction: false};
const keyOf = ({id}: BoardRow) => id;
const dayText = (time?: Instant) => String(time && new Date(time).toDateString());

/** In a browser: what is read keeps its place, not the loader below it. */
const notAnAnchor = {overflowAnchor: 'none'} as ViewStyle;
const newestOf = (rows?: readonly BoardRow[]) => rows?.[0]?.id;

/** What was written in a chat, a room or under a post, the newest at the bottom. */
export class BoardList<Row extends BoardRow> extends ZolvaReactComponent<Props<Row>, State> {
  state: State = {
    refreshing: false,
    showStickyHeader: false,
    reachedId: '',
    ...noSearch,
  };
  private list = createRef<FlatList<Row>>();
  private timers = new Timers<'unread' | 'highlight' | 'place'>();
  private history = new History(this.props.askForPage, () => this.historyChanged());
  private searchText = '';
  private jump?: Jump;
  /** The row that was gone to, until its reader goes on: it stays on screen while pages come in around it. */
  private placeId?: string;
  private keptUntil = 0;
  /** A browser keeps its place by rows that stay drawn, and below an item that was looked up many more come in. */
  private drawsAll = false;
  private endedAtNewest = true;
  private lowestRow = 0;
  /** The row at the lower edge of the screen; none at the newest end, which moves on with what comes. */
  private readId?: string;
  private highestRow = 0;
  /** How far the list stands from its newest end. */
  private distance = 0;
  private visible = new Set<string>();
  private drawn = new Map<string, View>();
  private unread = new FirstUnread<Row>(this.props.unreadCount ?? 0, this.props.source, this.history, {
    canBeUnread: row => !!(this.props.canBeUnread ?? this.props.serverIdOf)(row),
    onFound: id => this.foundUnread(id),
    onFoundFarBack: (id, serverId) => this.foundUnreadFarBack(id, serverId),
  });
  private isGoingToUnread = this.unread.count > 0;

  componentDidMount() {
    const unread = Math.min(this.unread.count, MOST_UNREAD_SHOWN);
    void this.showNewest(Math.max(PAGE, unread + ROWS_AHEAD));
    this.history.open();
  }

  /** A browser keeps the place of what is read only in a list that doesn't stand at its very end. */
  getSnapshotBeforeUpdate() {
    const scroller = isWeb && !this.endedAtNewest && this.list.current?.getScrollableNode();
    if (scroller && scroller.scrollTop < 1) scroller.scrollTop = 1;
    return null;
  }

  componentDidUpdate(before: Props<Row>) {
    this.endedAtNewest = this.isAtNewest;
    const {rows, unreadCount = 0} = this.props;
    // At the end of the list everything is seen as it comes; several at once have come in an absence.
    const more = unreadCount - (before.unreadCount ?? 0);
    if (more > 0 && !(more === 1 && this.isAtEnd)) {
      this.unread.count = unreadCount;
      void this.unread.find();
    }
    if (before.rows !== rows) {
      void this.findHits();
      this.newestChanged();
      this.rowsChanged();
      this.keepPlace();
    }
  }

  componentWillUnmount() {
    // Nobody is told any more that there is no way to an item.
    this.jump = undefined;
    this.goTo = async () => {};
    this.timers.end();
    this.history.close();
    super.componentWillUnmount();
  }

  private get window() {
    return this.props.source.window;
  }
  private shown: {key: readonly unknown[]; rows: readonly Row[]} = {key: [], rows: emptyArray};
  /**
   * What can be read through without a gap, around the row that is being read. As long as the newest page is on its way
   * or can't be had that is all that is stored, with a mark where something is missing.
   */
  private get rows(): readonly Row[] {
    const {rows = emptyArray} = this.props;
    const {isCurrent, hasFailed} = this.history;
    const {gaps} = this.window;
    // From older comments no way leads back to the newest ones.
    const isJoined = isCurrent && (!hasFailed || this.props.what === 'comments');
    const key = [rows, gaps, isJoined, this.readId, this.placeId];
    if (key.some((part, at) => part !== this.shown.key[at])) {
      this.shown = {key, rows: isJoined ? this.joinedRows(rows, gaps) : rows};
    }
    return this.shown.rows;
  }
  private joinedRows(rows: readonly Row[], gaps: ReadonlySet<string>) {
    const place = rows.findIndex(({id}) => id === this.placeId);
    const read =
      place >= 0
        ? place
        : Math.max(
            rows.findIndex(({id}) => id === this.readId),
            0,
          );
    const start = rows.findLastIndex(({id}, at) => at < read && gaps.has(id)) + 1;
    const end = rows.findIndex(({id}, at) => at >= read && gaps.has(id)) + 1;
    const before = this.shown.rows;
    const joined = start || end ? rows.slice(start, end || undefined) : rows;
    const isSame = joined.length === before.length && joined.every((row, at) => row === before[at]);
    return isSame ? before : joined;
  }
  /** Whether the newest stored item is among the rows. */
  private get isAtNewest() {
    return this.window.isAtNewest && this.rows[0] === this.props.rows?.[0];
  }

  showNewest = async (count = PAGE) => {
    this.drawsAll = false;
    this.placeId = undefined;
    this.readId = undefined;
    await this.window.showNewest(count);
    await this.props.source.settled();
  };

  private historyChanged() {
    this.forceUpdate();
    void this.props.source.settled().then(() => this.rowsChanged());
  }
  private rowsChanged() {
    void this.unread.find();
    this.fillGaps();
    this.tellRead();
  }

  // What has been read

  /** Whether the newest item that there is can be seen. */
  private get isAtEnd() {
    return this.history.isCurrent && this.isAtNewest && this.distance < NEAR_END;
  }
  get isRead() {
    return this.isAtEnd && !this.unread.count && !this.isGoingToUnread && this.props.rows !== undefined;
  }
  private tellRead() {
    if (this.isRead) this.props.onRead?.();
  }
  private scrolled = ({nativeEvent}: NativeSyntheticEvent<NativeScrollEvent>) => {
    const wasAtEnd = this.isAtEnd;
    this.distance = nativeEvent.contentOffset.y;
    if (!wasAtEnd) this.tellRead();
  };

  // Unread items

  /** The newest row when it was last looked at; it may not be drawn yet. */
  private newestId?: string;
  private newestChanged() {
    const newestId = newestOf(this.props.source.rows);
    if (newestId === this.newestId) return;
    this.newestId = newestId;
    if (this.isAtEnd && this.state.firstUnreadId) this.setState({firstUnreadId: undefined});
  }

  private showUnread(firstUnreadId?: string) {
    this.newestId = newestOf(this.props.source.rows);
    this.setState({firstUnreadId});
  }
  private foundUnread = (firstUnreadId?: string) => {
    this.showUnread(firstUnreadId);
    if (firstUnreadId) this.goToUnreadSoon(firstUnreadId);
    else this.arrived();
  };
  private foundUnreadFarBack = (firstUnreadId: string, serverId: string) => {
    this.isGoingToUnread = false;
    this.showUnread(firstUnreadId);
    if (!this.hasMoved && !this.jump) void this.goTo({serverId});
  };

  /** Who reads elsewhere by now stays there: a wheel or a screen reader moves the list without dragging it. */
  private get hasMoved() {
    return this.distance > NEAR_END || !!this.placeId;
  }

  private goToUnreadSoon(id: string) {
    this.isGoingToUnread = true;
    this.timers.after(UNREAD_AFTER_MS, 'unread', () => {
      const index = this.rows.findIndex(row => row.id === id);
      const above = this.rows[index + 1] ?? this.rows[index];
      if (this.jump) return; // the reader is on the way elsewhere
      if (above && !this.hasMoved) {
        this.jump = {target: {id: above.id}, viewPosition: 1, tries: 0};
        this.goOn(this.jump);
      } else this.arrived();
    });
  }

  /** The list stands where it was to go. */
  private arrived() {
    this.jump = undefined;
    this.isGoingToUnread = false;
    this.keepPlace();
    this.tellRead();
  }

  // Paging

  /** Shows more of what is stored at once, and has the server asked for what is missing there. */
  private showOlder = () => {
    if (this.window.hasOlderStored) void this.window.showOlder(PAGE);
    else this.fillGaps(Infinity);
  };
  private showNewer = () => {
    if (!this.jump) this.fillGaps();
  };
  /** The newest page once more, without a word. */
  refresh = () => this.history.newest();
  /** After another screen, another app or a lost connection. */
  returned = () => this.history.returned();
  private pulled = () => {
    this.setState({refreshing: true});
    this.timers.later(100, () => this.setState({refreshing: false}));
    this.history.again();
    void this.refresh();
  };

  /** Asks for what is missing near the rows on screen. Comments come in small pages: the next one is soon there. */
  private fillGaps(end = this.highestRow + (this.props.what === 'comments' ? 3 : ROWS_AHEAD)) {
    const {items, gaps, isComplete, hasOlderStored} = this.window;
    const sent = items.filter(isFromServer);
    const places = new Map(sent.map(({id}, at) => [id, at]));
    const [newest, ...others] = this.rows.flatMap(({id}) => places.get(id) ?? []);
    if (newest === undefined || !this.history.isCurrent) return;
    const oldest = others.at(-1) ?? newest;
    const fill = (part: 'older' | 'newer', at: number) => {
      const than = {id: serverIdOf(sent[at]), time: this.window.timeOf(sent[at]), newerCount: at};
      return this.history.fill({part, than});
    };
    // What is stored may not be drawn yet.
    const isLast = oldest === sent.length - 1 && !isComplete && !hasOlderStored;
    // The rows may have moved on since they were last seen.
    const read = this.rows.findIndex(({id}) => id === this.readId);
    if (!this.isAtNewest && read < ROWS_AHEAD) {
      void this.growNewer(() => fill('newer', newest));
    } else if (this.rows.length <= end && (gaps.has(sent[oldest].id) || isLast)) {
      void fill('older', oldest);
    } else {
      const near = this.rows.slice(this.lowestRow, this.highestRow + ROWS_AHEAD);
      const [from = 0, ...further] = near.flatMap(({id}) => places.get(id) ?? []);
      void this.history.check(this.window.wishToCheck(from, further.at(-1) ?? from));
    }
  }

  private isGrowing = false;
  /** Shows what is stored before the server is asked for more. */
  private async growNewer(ask: () => Promise<void>) {
    if (this.isGrowing) return;
    this.isGrowing = true;
    if (!(await this.window.showNewer(PAGE))) {
      await ask();
      await this.window.showNewer(PAGE);
    }
    await this.props.source.settled();
    this.isGrowing = false;
  }

  // Going to items

  /** The reader goes to a place of their own. */
  private leave(jump?: Jump) {
    this.timers.stop('unread');
    this.isGoingToUnread = false;
    this.placeId = undefined;
    this.jump = jump;
  }

  goIndex = async (index: number) => {
    this.leave();
    if (index === 0 && !this.isAtNewest) await this.showNewest();
    // A long way back would show nothing but empty space.
    const animated = this.lowestRow < FARTHEST_GLIDE;
    if (index === 0) this.list.current?.scrollToOffset({offset: 0, animated});
    else if (this.rows[index]) this.list.current?.scrollToIndex({index, animated: true});
  };

  /** Whatever isn't stored is fetched with what surrounds it. Tells when there is no way to it. */
  async goTo(target: Target, delayMs = 0): Promise<void> {
    const jump: Jump = {target, viewPosition: 0.5, tries: 0};
    this.leave(jump);
    const {source} = this.props;
    if (!this.canGlideTo(target)) {
      const item = await this.findWithSurroundings(target);
      if (this.jump !== jump) return; // somebody wants to be elsewhere by now
      if (item) {
        await this.window.showAround(item, PAGE_AT_ITEM);
        this.drawsAll ||= isWeb && !this.window.isAtNewest;
        await source.settled();
      }
    }
    if (this.jump !== jump) return;
    const row = source.rows.find(this.fits(target));
    if (!row) {
      this.arrived();
      tellNotOpened();
      return;
    }
    this.placeId = row.id;
    this.setState({reachedId: row.id});
    this.timers.after(HIGHLIGHT_MS, 'highlight', () => this.setState({reachedId: ''}));
    this.timers.later(delayMs, () => this.goOn(jump));
  }

  private async findWithSurroundings(target: Target) {
    const find = () => this.window.find(target).catch(() => undefined);
    const item = await find();
    if (item && (!isFromServer(item) || this.window.hasNeighbours(item))) return item;
    const id = item ? serverIdOf(item) : 'serverId' in target && target.serverId;
    if (!id) return undefined;
    const page = this.history.find({part: 'around', id});
    const isLate = new Promise(resolve => this.timers.later(SURROUNDINGS_MS, () => resolve(undefined)));
    await (item ? Promise.race([page, isLate]) : page);
    return find();
  }

  /** Whether the item is shown, with nothing missing between it and what is newer. */
  private canGlideTo(target: Target) {
    const index = this.rows.findIndex(this.fits(target));
    return index >= 0 && !this.rows.slice(0, index).some(({id}) => this.window.gaps.has(id));
  }

  private fits = (target: Target) => (row: Row) =>
    'id' in target ? row.id === target.id : this.props.serverIdOf(row) === target.serverId;

  /** Rows are measured as they are drawn, so the first try may end beside the row: it goes on until the row is seen. */
  private goOn(jump: Jump) {
    const index = this.rows.findIndex(this.fits(jump.target));
    if (this.jump !== jump) return;
    const id = this.rows[index]?.id;
    if (this.isSeen(id) || jump.tries++ === MOST_TRIES) {
      this.arrived();
      return;
    }
    const {viewPosition} = jump;
    const isThere = bringOnScreen(this.drawn.get(id), this.list.current?.getScrollableNode(), viewPosition);
    if (index >= 0 && !isThere) this.list.current?.scrollToIndex({index, viewPosition, animated: false});
    this.timers.later(100, () => this.goOn(jump));
  }

  private isSeen = (id: string) =>
    isOnScreen(this.drawn.get(id), this.list.current?.getScrollableNode()) ?? this.visible.has(id);

  /** Rows that come, go or are measured around the place may push it off the screen. */
  private keepPlace = () => {
    if (!this.placeId || this.jump) return;
    if (this.isSeen(this.placeId)) this.keptUntil = Date.now() + KEPT_MS;
    this.timers.after(LOOK_AGAIN_MS, 'place', this.lookAgain);
  };
  private lookAgain = () => {
    const id = this.placeId;
    if (!id || this.jump || this.isSeen(id)) return;
    if (Date.now() < this.keptUntil) {
      this.jump = {target: {id}, viewPosition: 0.5, tries: 0};
      this.goOn(this.jump);
    } else this.placeId = undefined; // moved on without a finger, as a screen reader does
  };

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
    this.highestRow = last.index ?? 0;
    // Comments are counted from the newest: only from there a way leads to the others.
    const isAtNewest = this.props.what === 'comments' || (this.lowestRow === 0 && this.isAtNewest);
    this.readId = isAtNewest ? undefined : viewableItems[0].item.id;
    this.visible = new Set(viewableItems.map(({item}) => item.id));
    if (this.placeId && !this.isSeen(this.placeId)) {
      this.timers.after(LOOK_AGAIN_MS, 'place', this.lookAgain);
    }
    const headerCurrentDate = this.props.timeOf(last.item) ?? undefined;
    if (dayText(headerCurrentDate) !== dayText(this.state.headerCurrentDate))
      this.setState({headerCurrentDate});
    if (this.highestRow > this.rows.length - ROWS_AHEAD) void this.window.showOlder(PAGE);
    this.fillGaps();
  };
  private beginDrag = () => {
    this.leave();
    this.setState({showStickyHeader: true});
  };
  /** A browser's way to drag. */
  private wheeled = () => this.leave();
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

  private renderItem = ({item}: {item: Row}) => {
    const {reachedId, hits, hitIndex, firstUnreadId} = this.state;
    const marks = {
      isReached: item.id === reachedId,
      isHit: item.id === hits[hitIndex],
      isFirstUnread: item.id === firstUnreadId,
    };
    // The list lays out from below what it gets here: without the view the mark would stand under its item.
    return (
      <View ref={view => void (view ? this.drawn.set(item.id, view) : this.drawn.delete(item.id))}>
        {this.window.gaps.has(item.id) && this.renderMissing()}
        <Boundary>{this.props.renderRow(item, marks)}</Boundary>
      </View>
    );
  };

  /** Stands where something is missing. */
  private renderMissing = () => (
    <MissingPage what={this.props.what} hasFailed={this.history.hasFailed} onRetry={this.history.again} />
  );

  /** Whether a mark shows right above the newest item, where all that is newer than the others is missing. */
  private get isMarkedAtNewest() {
    const {items, gaps, isComplete} = this.window;
    const [newest, next] = items.filter(isFromServer);
    return next ? gaps.has(newest.id) : !isComplete || !newest;
  }
  private renderNewestEnd = () => (
    <View style={styles.newestEnd}>
      {this.history.isBehind && !this.isMarkedAtNewest && (
        <MissingNewest
          what={this.props.what}
          hasFailed={this.history.hasFailed}
          onRetry={this.history.again}
        />
      )}
    </View>
  );

  render() {
    const {drawnWith, beginning, empty, isSearching} = this.props;
    const {rows} = this;
    const {refreshing, reachedId, firstUnreadId, hits, hitIndex, showStickyHeader, headerCurrentDate} =
      this.state;
    const {isCurrent, hasFailed} = this.history;
    const {gaps, isComplete} = this.window;
    const oldest = rows.at(-1);
    // Under a beginning the rows hang from the top: a loader that comes and goes there would move them all.
    const isKnown = !beginning || isCurrent || hasFailed;
    const hasOlder = !!oldest && isKnown && !isComplete && !gaps.has(oldest.id);
    return (
      <>
        <View style={styles.fill} {...(isWeb && {onWheel: this.wheeled})}>
          {(beginning || this.rows.length > 0) && (
            <FlatList
              ref={this.list}
              inverted
              data={rows}
              contentContainerStyle={beginning && styles.fromTop}
              extraData={[
                drawnWith,
                reachedId,
                hits[hitIndex],
                firstUnreadId,
                hasFailed,
                ...this.window.gaps,
              ].join()}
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
              onRefresh={isWeb ? undefined : this.pulled}
              onContentSizeChange={this.keepPlace}
              onScrollToIndexFailed={this.scrollToIndexFailed}
              onScrollBeginDrag={this.beginDrag}
              onScrollEndDrag={this.endDrag}
              viewabilityConfig={VIEWABILITY}
              onViewableItemsChanged={this.seen}
              maintainVisibleContentPosition={this.isAtEnd ? FOLLOWING : STAYING}
              onScroll={this.scrolled}
              scrollEventThrottle={100}
              ListHeaderComponent={this.isAtNewest ? this.renderNewestEnd() : this.renderMissing()}
              ListHeaderComponentStyle={notAnAnchor}
              // The list turns what it gets here by its style: without the view it would stand on its head.
              ListEmptyComponent={<View>{isCurrent ? empty : this.renderMissing()}</View>}
              ListFooterComponent={
                <>
                  {beginning}
                  {hasOlder && this.renderMissing()}
                </>
              }
            />
          )}
          {!beginning && this.props.rows?.length === 0 && !isCurrent && this.renderMissing()}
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
  // Always as high as the sign that somebody types, which shows there: so nothing jumps when anything comes or goes.
  newestEnd: {height: 36},
  // Upside down: under a beginning, what is short begins at the top.
  fromTop: {flexGrow: 1, justifyContent: 'flex-end'},
  untouchable: {pointerEvents: 'none'},
});
