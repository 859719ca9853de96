import {createRef} from 'react';
import {Dimensions, FlatList, Keyboard, ScrollView, StyleSheet, View} from 'react-native';
import type {NavigationProp, RouteProp} from '@react-navigation/native';
import {SafeAreaView} from 'react-native-safe-area-context';
import {connect, type ConnectedProps} from 'react-redux';
import BackButton from '@/components/BackButton';
import {EmptyStateView} from '@/components/EmptyStateView';
import {Header} from '@/components/Header';
import {IconButton} from '@/components/IconButton';
import {LoadFailed} from '@/components/LoadFailed';
import {Loader} from '@/components/Loader';
import {SearchBox} from '@/components/SearchBox';
import {Text} from '@/components/Text';
import {ZolvaReactComponent} from '@/components/ZolvaReactComponent';
import type {Boards} from '@/database';
import {t} from '@/i18n';
import type {BoardFile} from '@/lib/boardFiles';
import {colors} from '@/lib/colors';
import {emptyArray} from '@/lib/empty';
import {navigate} from '@/lib/navigationService';
import {normalize} from '@/lib/normalize';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {isFoundIn} from '@/lib/search';
import {showToast} from '@/lib/toast';
import {threadActions} from '@/store/actions/threadList';
import type {RootState} from '@/store/rootReducer';
import {FileActions, type FileActionsRef} from './FileActions';
import {boardFilesFilter, type FilterForm} from './filesFilter';
import {FileTile, ROW_HEIGHT} from './FileTile';

interface FilesParams {
  /** The server's id of the board. */
  threadId: string;
  thread: Boards;
  /** For the gallery. */
  titleName?: string;
  gotoMessage?: (messageId: string) => void;
}

interface State {
  /** As far as they are loaded. */
  filesList: readonly BoardFile[];
  /** Asks for the next page; empty at the end. */
  nextPageToken: string;
  /** The first files are awaited, or those that a filter finds. */
  fileLoading: boolean;
  hasFailed: boolean;
  searchOn: boolean;
  searchText: string;
  filterOptions?: FilterForm;
  checkBoxEnabled: boolean;
  selectedFiles: readonly BoardFile[];
  /** The ticked files among those listed, by id. A file can be selected and no longer be listed. */
  ticked: ReadonlySet<string>;
}

const mapState = ({messageThreadList}: RootState) => ({
  boardFiles: messageThreadList.boardFiles,
  boardFilesFail: messageThreadList.boardFilesFail,
  boardsLoading: messageThreadList.boardsLoading,
});
const connector = connect(mapState, {getBoardFiles: threadActions.getBoardFiles});

interface Props extends ConnectedProps<typeof connector> {
  navigation: NavigationProp<any>;
  route: RouteProp<{files: FilesParams}>;
}

const COLUMNS = 3;
const FROM_THE_START = -1;
const noTicks: ReadonlySet<string> = new Set();
const noSelection = {selectedFiles: emptyArray, ticked: noTicks};

const keyOf = ({id}: BoardFile) => id;
const rowLayout = (_: unknown, index: number) => ({length: ROW_HEIGHT, offset: ROW_HEIGHT * index, index});

/** All files that were shared in a chat or room. */
class ViewFiles extends ZolvaReactComponent<Props, State> {
  state: State = {
    filesList: emptyArray,
    nextPageToken: '',
    fileLoading: true,
    hasFailed: false,
    searchOn: false,
    searchText: '',
    checkBoxEnabled: false,
    ...noSelection,
  };
  private actions = createRef<FileActionsRef>();

  componentDidMount() {
    Keyboard.dismiss();
    this.request();
  }
  componentDidUpdate({boardFiles, boardFilesFail}: Props) {
    if (boardFiles !== this.props.boardFiles) this.takePage();
    if (boardFilesFail !== this.props.boardFilesFail) this.failed();
  }

  // The list

  private request = (nextPageToken?: string | typeof FROM_THE_START, filter?: FilterForm) =>
    this.props.getBoardFiles(
      {boardId: this.props.route.params.threadId, nextPageToken},
      filter && boardFilesFilter(filter),
    );

  private takePage() {
    const {files, moreAvailable, nextPageToken = '', reset} = this.props.boardFiles ?? {};
    this.setState({fileLoading: false, hasFailed: false});
    if (!files) return;
    this.setState(({filesList, ticked}) => {
      const shown = reset ? emptyArray : filesList;
      // What is shared meanwhile moves the pages: the next one begins with files that are listed already.
      const byId = new Map([...shown, ...files].map(file => [file.id, file]));
      return {
        filesList: [...byId.values()],
        nextPageToken: moreAvailable === true ? nextPageToken : '',
        ticked: reset ? noTicks : ticked,
      };
    });
  }
  private failed() {
    const {fileLoading, filesList} = this.state;
    if (!fileLoading) showToast(t('Something went wrong.'));
    // Files that the filter leaves out must not pass for what it has found.
    this.setState({fileLoading: false, hasFailed: true, filesList: fileLoading ? emptyArray : filesList});
  }
  private retry = () => {
    this.setState({fileLoading: true, hasFailed: false});
    this.request(FROM_THE_START, this.state.filterOptions);
  };
  private endReached = () => {
    const {nextPageToken, searchText} = this.state;
    if (nextPageToken && !searchText.trim() && !this.props.boardsLoading) this.request(nextPageToken);
  };

  // Search and filter

  private startSearch = () => this.setState({searchOn: true});
  private setSearchText = (searchText: string) => this.setState({searchText});
  private leaveSearch = () => {
    const fileLoading = !!this.state.filterOptions;
    this.setState({searchOn: false, searchText: '', filterOptions: undefined, fileLoading});
    this.setSelecting(false);
    this.request(FROM_THE_START);
  };
  private fileList(): readonly BoardFile[] {
    const {filesList, searchText} = this.state;
    return searchText ? filesList.filter(({fileName}) => isFoundIn(searchText, fileName)) : filesList;
  }
  private openFilter = () => {
    const {threadId: boardId, thread} = this.props.route.params;
    const onFilterSelect = (filterOptions: FilterForm) => this.setState({filterOptions, fileLoading: true});
    const {filterOptions} = this.state;
    navigate(ROUTE_NAMES.FILES_SEARCH_FILTER, {boardId, thread, filterOptions, onFilterSelect});
  };

  // Selection

  private setSelecting = (checkBoxEnabled: boolean) => this.setState({checkBoxEnabled, ...noSelection});
  private longPressed = () => this.setSelecting(!this.state.checkBoxEnabled);
  private pressed = (file: BoardFile) => {
    if (this.state.checkBoxEnabled) this.fileSelected(file, !this.state.ticked.has(file.id));
    else this.openGallery(file);
  };
  private fileSelected(file: BoardFile, isSelected: boolean) {
    this.setState(({selectedFiles, ticked}) => {
      const isOther = (id: string) => id !== file.id;
      if (!isSelected) {
        return {
          selectedFiles: selectedFiles.filter(({id}) => isOther(id)),
          ticked: new Set([...ticked].filter(isOther)),
        };
      }
      return {
        // After the list was replaced, a file can be selected without being ticked.
        selectedFiles: selectedFiles.every(({id}) => isOther(id)) ? [...selectedFiles, file] : selectedFiles,
        ticked: new Set(ticked).add(file.id),
      };
    });
  }
  private openOptions = () => this.actions.current?.openOptions();

  private openGallery({id, resourceId}: BoardFile) {
    navigate(ROUTE_NAMES.CHAT_MEDIA_VIEW, {
      viewFiles: true,
      components: this.fileList(),
      messageId: resourceId,
      titleName: this.props.route.params.titleName ?? '',
      selectedComponentID: id,
    });
  }

  private renderHeader() {
    const {searchOn, searchText, selectedFiles} = this.state;
    if (searchOn) {
      return (
        <View style={styles.search}>
          <BackButton onPress={this.leaveSearch} />
          <SearchBox
            autoFocus
            value={searchText}
            onChangeText={this.setSearchText}
            placeholder={t('Search...')}
            maxLength={20}
            style={styles.searchBox}
          />
          <IconButton name="Filter" label={t('Filter')} onPress={this.openFilter} />
        </View>
      );
    }
    return (
      <Header
        navigation={this.props.navigation}
        title={t('View Files')}
        goBack
        rightContent={
          selectedFiles.length > 0 ? (
            <IconButton name="options" label={t('Options')} onPress={this.openOptions} />
          ) : (
            <IconButton name="Contact_Search" label={t('Search')} onPress={this.startSearch} />
          )
        }
      />
    );
  }

  private renderTile = ({item}: {item: BoardFile}) => (
    <FileTile
      file={item}
      width={Dimensions.get('window').width / COLUMNS}
      isSelecting={this.state.checkBoxEnabled}
      isSelected={this.state.ticked.has(item.id)}
      onPress={this.pressed}
      onLongPress={this.longPressed}
    />
  );

  private renderBody() {
    const {fileLoading, hasFailed, filesList, searchText, checkBoxEnabled, ticked} = this.state;
    if (fileLoading) return <Loader />;
    if (hasFailed && filesList.length === 0) {
      return (
        <View style={styles.middle}>
          <LoadFailed what="The files" onRetry={this.retry} />
        </View>
      );
    }
    const shown = this.fileList();
    if (shown.length === 0 && searchText) {
      return (
        <View style={styles.middle}>
          <Text style={styles.message}>No match found!</Text>
        </View>
      );
    }
    if (filesList.length === 0) {
      return (
        <ScrollView contentContainerStyle={styles.middle}>
          <EmptyStateView name="files" isSvg />
        </ScrollView>
      );
    }
    return (
      <FlatList
        data={shown}
        extraData={checkBoxEnabled && ticked}
        keyExtractor={keyOf}
        renderItem={this.renderTile}
        numColumns={COLUMNS}
        getItemLayout={rowLayout}
        initialNumToRender={8}
        maxToRenderPerBatch={8}
        windowSize={5} // two screens each way: pictures further off aren't loaded
        onEndReached={this.endReached}
        onEndReachedThreshold={0.1}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="on-drag"
        contentContainerStyle={styles.grid}
        ListFooterComponent={this.props.boardsLoading ? <Loader /> : null}
      />
    );
  }

  render() {
    return (
      <SafeAreaView style={styles.screen}>
        {this.renderHeader()}
        <View style={styles.body}>{this.renderBody()}</View>
        <FileActions
          ref={this.actions}
          selectedFiles={this.state.selectedFiles}
          gotoMessage={this.props.route.params.gotoMessage}
        />
      </SafeAreaView>
    );
  }
}

export const ViewFilesScreen = connector(ViewFiles);

const styles = StyleSheet.create({
  screen: {flex: 1, backgroundColor: 'white'},
  body: {flex: 1},
  search: {flexDirection: 'row', alignItems: 'center', minHeight: 56, paddingRight: 6},
  searchBox: {flex: 1, margin: 0, marginBottom: 0},
  grid: {paddingTop: 13},
  middle: {flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: 16},
  message: {fontSize: normalize(16), color: colors.zolvaGray},
});
