import {createRef, useImperativeHandle, useRef, useState, type Ref} from 'react';
import {Pressable, StyleSheet, View} from 'react-native';
import {useDispatch} from 'react-redux';
import {tableNames, type Workspaces} from '@/database';
import {t} from '@/i18n';
import {isInWorkspace} from '@/lib/accessRules';
import {nothing} from '@/lib/empty';
import {colors} from '@/lib/colors';
import {navigate} from '@/lib/navigationService';
import {normalize} from '@/lib/normalize';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {showToast} from '@/lib/toast';
import {copyText} from '@/platform/clipboard';
import {workspaceActions} from '@/store/actions/workspaces';
import {BottomUpModal} from '../BottomUpModal';
import {Icon} from '../Icon';
import {Text} from '../Text';
import {useStoredRecord} from '../useStoredRecord';

interface WorkspaceOptions {
  open(wsId: string): void;
  openWSOptions(ws: Pick<Workspaces, 'id'>): void;
  close(): void;
}

/** The app's only sheet with workspace options. Every screen can open it. */
export const workspaceOptionsModalRef = createRef<WorkspaceOptions>();

export function WorkspaceOptionsModal({ref}: {ref?: Ref<WorkspaceOptions>}) {
  const dispatch = useDispatch();
  const [wsId, setWsId] = useState<string>();
  const workspace = useStoredRecord<Workspaces>(tableNames.Workspaces, wsId, [
    'isWSStarred',
    'link',
    'userStatus',
  ]);
  const sheet = useRef<BottomUpModal>(null);

  useImperativeHandle(ref, () => {
    const open = (id: string) => {
      setWsId(id);
      sheet.current?.open();
    };
    return {open, openWSOptions: ({id}) => open(id), close: () => sheet.current?.close()};
  }, []);

  const isStarred = !!workspace?.isWSStarred;
  const star = () => {
    sheet.current?.close();
    if (wsId) dispatch(workspaceActions.starWorkspace({wsId, value: !isStarred}));
  };
  const copyLink = async () => {
    sheet.current?.close();
    const address = workspace?.link?.shareUrl;
    if (!address) {
      showToast('This workspace has no link to copy.');
    } else if (await copyText(address)) {
      showToast('Workspace link copied!', 'long');
    }
  };

  const manage = () => {
    sheet.current?.close();
    if (workspace) navigate(ROUTE_NAMES.MANAGE_WORKSPACES, {ws: workspace});
  };

  return (
    <BottomUpModal ref={sheet} expandable height={570}>
      <View style={styles.space} />
      {isStarred ? (
        <ModalOption id="star" icon="Favourite" color="#FFDA2D" text="Unstar" onPress={star} />
      ) : (
        <ModalOption id="star" icon="DR_Starred" text="Star" onPress={star} />
      )}
      <ModalOption id="copy_link" icon="External_Link" text="Copy Link" onPress={copyLink} />
      {workspace && isInWorkspace(workspace) && (
        <ModalOption id="manage" icon="Admin" text={t('Manage Workspace')} onPress={manage} />
      )}
    </BottomUpModal>
  );
}

interface Option {
  id: string;
  icon: string;
  text: string;
}

interface ModalOptionProps extends Partial<Option> {
  onPress?: (option: Option) => void;
  /** The colour of the icon. */
  color?: string;
  iconStyle?: unknown;
  textStyle?: unknown;
}

export const ModalOption = ({
  id = '',
  icon = '',
  text = '',
  onPress = nothing,
  color = 'black',
}: ModalOptionProps) => (
  <Pressable
    onPress={() => onPress({icon, text, id})}
    accessibilityRole="button"
    style={({pressed}) => [styles.option, pressed && styles.pressed]}
  >
    {icon !== '' && <Icon name={icon} size={normalize(20)} color={color} />}
    <Text style={styles.text}>{text}</Text>
  </Pressable>
);

const styles = StyleSheet.create({
  space: {height: 6},
  option: {flexDirection: 'row', alignItems: 'center', gap: 13, minHeight: 48, paddingHorizontal: 20},
  pressed: {backgroundColor: colors.greyLight},
  text: {fontSize: normalize(16), fontWeight: '400', color: colors.color_202124},
});
