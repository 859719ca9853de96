import {useImperativeHandle, useRef, useState, type Ref} from 'react';
import {Animated, PanResponder, Pressable, StyleSheet, View} from 'react-native';
import {useDispatch, useSelector} from 'react-redux';
import {BottomUpModalShare} from '@/components/BottomUpModalShare';
import {Icon} from '@/components/Icon';
import {Text} from '@/components/Text';
import {t} from '@/i18n';
import {colors} from '@/lib/colors';
import {getCurrentScreenName, returnTo} from '@/lib/navigationService';
import {normalize} from '@/lib/normalize';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {setSelectedRoutes, setUnSelectedRoutes} from '@/store/actions/bottomTab';
import type {RootState} from '@/store/rootReducer';
import type {TabRouteItem} from '@/store/slices/bottomTab';
import {ProfileIcon} from '../main/ProfileIcon';
import {isFixed, swapped} from './swapTabs';

export interface NavigationEditor {
  openModal(): void;
  closeModal(): void;
}

interface Props {
  ref?: Ref<NavigationEditor>;
  onDoneButtonClick?: () => void;
}

type Zone = {left: number; top: number; width: number; height: number};

/** Returns the name of the current tab. The screen of the Workspaces tab has a different name. */
const focusedTab = () => {
  const name = getCurrentScreenName();
  return name === ROUTE_NAMES.WORKSPACE_LIST ? ROUTE_NAMES.Workspaces : name;
};

/** The sheet in which the user rearranges the tabs. Dragging a tab onto another one swaps them. */
export function EditNavigationSheet({ref, onDoneButtonClick}: Props) {
  const dispatch = useDispatch();
  const {selectedRoutes, unSelectedRoutes} = useSelector(({bottomTab}: RootState) => bottomTab);
  const sheet = useRef<BottomUpModalShare>(null);
  const tiles = useRef(new Map<string, View>());
  const zones = useRef(new Map<string, Zone>());
  const [dragged, setDragged] = useState<string>();
  const [target, setTarget] = useState<string>();

  const closeModal = () => sheet.current?.close();
  useImperativeHandle(ref, () => ({openModal: () => sheet.current?.open(), closeModal}), []);

  const startDrag = (name: string) => {
    setDragged(name);
    setTarget(undefined);
    tiles.current.forEach((tile, tileName) =>
      tile.measureInWindow((left, top, width, height) =>
        zones.current.set(tileName, {left, top, width, height}),
      ),
    );
  };
  const tileAt = (x: number, y: number) =>
    [...zones.current].find(
      ([, {left, top, width, height}]) => x >= left && x < left + width && y >= top && y < top + height,
    )?.[0];

  const drop = (item: TabRouteItem, x: number, y: number) => {
    setDragged(undefined);
    setTarget(undefined);
    const name = tileAt(x, y);
    const onto = [...selectedRoutes, ...unSelectedRoutes].find(other => other.name === name);
    if (!onto || onto.name === item.name || isFixed(onto) || isFixed(item)) return;

    const focused = focusedTab();
    const isInBar = selectedRoutes.some(other => other.name === onto.name);
    dispatch(setSelectedRoutes(swapped(selectedRoutes, item, onto)));
    dispatch(setUnSelectedRoutes(swapped(unSelectedRoutes, item, onto)));
    // If the current tab was swapped, open the one that is now in the tab bar.
    if (isInBar && (focused === onto.name || focused === item.name)) setTimeout(() => returnTo(item.name), 0);
  };

  const tile = (item: TabRouteItem, canDrag: boolean) => (
    <Tile
      key={item.name}
      item={item}
      canDrag={canDrag}
      isTarget={item.name === target && item.name !== dragged && !isFixed(item)}
      keep={view => {
        if (view) tiles.current.set(item.name, view);
        else tiles.current.delete(item.name);
      }}
      onStart={() => startDrag(item.name)}
      onMove={(x, y) => setTarget(tileAt(x, y))}
      onDrop={(x, y) => drop(item, x, y)}
    />
  );

  return (
    <BottomUpModalShare ref={sheet} height={375}>
      <View style={styles.header}>
        <Pressable
          onPress={closeModal}
          style={styles.close}
          accessibilityRole="button"
          accessibilityLabel={t('Close')}
        >
          <Icon name="Close" size={normalize(18)} color={colors.color_202124} />
        </Pressable>
        <Text style={styles.title} accessibilityRole="header">
          Edit Navigation
        </Text>
        <Pressable
          onPress={() => {
            closeModal();
            onDoneButtonClick?.();
          }}
          style={styles.done}
          accessibilityRole="button"
        >
          <Text style={styles.doneText}>Done</Text>
        </Pressable>
      </View>
      <Text style={styles.hint}>Drag the icon in the bottom navigation bar</Text>
      <View style={styles.others}>{unSelectedRoutes.map(item => tile(item, true))}</View>
      <Text style={styles.caption}>Navigation Preview</Text>
      <View style={styles.bar}>{selectedRoutes.map(item => tile(item, false))}</View>
    </BottomUpModalShare>
  );
}

interface TileProps {
  item: TabRouteItem;
  canDrag: boolean;
  /** Whether another tab is being dragged over this one. */
  isTarget: boolean;
  keep: (view: View | null) => void;
  onStart: () => void;
  onMove: (x: number, y: number) => void;
  onDrop: (x: number, y: number) => void;
}

function Tile(props: TileProps) {
  const {item, canDrag, isTarget, keep} = props;
  const latest = useRef(props);
  latest.current = props;
  const [isDragged, setIsDragged] = useState(false);
  const offset = useRef(new Animated.ValueXY()).current;
  const responder = useRef(
    PanResponder.create({
      onStartShouldSetPanResponder: () => true,
      onPanResponderTerminationRequest: () => false,
      onPanResponderGrant: () => {
        setIsDragged(true);
        latest.current.onStart();
      },
      onPanResponderMove: (_, {dx, dy, moveX, moveY}) => {
        offset.setValue({x: dx, y: dy});
        latest.current.onMove(moveX, moveY);
      },
      onPanResponderRelease: (_, {moveX, moveY}) => {
        setIsDragged(false);
        offset.setValue({x: 0, y: 0});
        latest.current.onDrop(moveX, moveY);
      },
      onPanResponderTerminate: () => {
        setIsDragged(false);
        offset.setValue({x: 0, y: 0});
        latest.current.onDrop(-1, -1);
      },
    }),
  ).current;

  const showName = item.showTitle || isTarget;
  const color = isFixed(item) ? '#bab8b8' : colors.color_202124;
  const look = {size: showName ? 22 : 34, color};
  return (
    <View ref={keep} collapsable={false} style={[styles.tile, isTarget && styles.target]}>
      <Animated.View
        {...(canDrag && responder.panHandlers)}
        style={[
          styles.content,
          canDrag && styles.draggable,
          isDragged && styles.dragged,
          {transform: offset.getTranslateTransform()},
          isFixed(item) && !item.showTitle && styles.faint,
        ]}
      >
        {item.name === ROUTE_NAMES.PROFILE ? <ProfileIcon {...look} /> : <Icon name={item.icon} {...look} />}
        {showName && (
          <Text numberOfLines={1} style={[styles.name, {color}]}>
            {item.name}
          </Text>
        )}
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  header: {flexDirection: 'row', alignItems: 'center', paddingHorizontal: 8},
  close: {minWidth: 44, minHeight: 44, alignItems: 'center', justifyContent: 'center'},
  title: {
    flex: 1,
    textAlign: 'center',
    fontSize: normalize(17),
    fontWeight: '600',
    color: colors.color_202124,
  },
  done: {minWidth: 44, minHeight: 44, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 8},
  doneText: {fontSize: normalize(15), fontWeight: '600', color: colors.blue},
  hint: {marginTop: 8, textAlign: 'center', fontSize: normalize(13), color: colors.zolvaGray},
  others: {
    flex: 1,
    zIndex: 1,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignContent: 'center',
    justifyContent: 'center',
    gap: 12,
  },
  caption: {
    marginBottom: 8,
    textAlign: 'center',
    fontSize: normalize(12),
    fontWeight: '600',
    color: colors.zolvaGray,
  },
  bar: {
    flexDirection: 'row',
    marginHorizontal: 12,
    paddingHorizontal: 4,
    borderRadius: 18,
    backgroundColor: 'white',
    boxShadow: '0 1px 10px #20212426',
  },
  tile: {flexGrow: 1, flexBasis: 0, maxWidth: 80, minWidth: 60, height: 80, borderRadius: 14},
  target: {backgroundColor: colors.grey},
  content: {flex: 1, alignItems: 'center', justifyContent: 'center', gap: 6, borderRadius: 14},
  draggable: {backgroundColor: colors.greyLight, userSelect: 'none', cursor: 'grab' as 'pointer'},
  dragged: {width: 80, zIndex: 2, backgroundColor: 'white', boxShadow: '0 6px 18px #20212440'},
  faint: {opacity: 0.5},
  name: {fontSize: normalize(10), fontWeight: '500'},
});
