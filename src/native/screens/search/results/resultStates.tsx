import {Image} from 'expo-image';
import {StyleSheet, useWindowDimensions, View} from 'react-native';
import {SvgIcon} from '@/components/SvgIcon';
import {Text} from '@/components/Text';
import {Buttons} from '@/components/ZolvaButton';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';

/** The height of the header, search box and tabs together. */
const AROUND = 220;

function Column({children}: {children: React.ReactNode}) {
  const {height} = useWindowDimensions();
  return <View style={[styles.column, {height: height - AROUND}]}>{children}</View>;
}

export const SearchLoadingView = () => (
  <Column>
    <Image source={require('@/assets/gifs/search_native.gif')} style={styles.picture} />
    <Text accessibilityLiveRegion="polite" style={[styles.text, styles.loading]}>
      Fetching results...
    </Text>
  </Column>
);

export const SearchNoInputView = () => (
  <Column>
    <SvgIcon name="EmptyIcon" width={220} height={220} />
    <Text style={styles.text}>You have not given any input. Please type and search to see the results</Text>
  </Column>
);

export const SearchFailedView = ({onRetry}: {onRetry: () => void}) => (
  <Column>
    <Text accessibilityLiveRegion="polite" style={[styles.text, styles.failed]}>
      The results could not be loaded.
    </Text>
    <Buttons.Basic text="Try again" onPress={onRetry} />
  </Column>
);

export const SearchEmptyView = () => (
  <View accessible accessibilityRole="image" accessibilityLabel="No results found" style={styles.empty}>
    <SvgIcon name="Search_EmptyState" width={280} height={220} />
  </View>
);

const styles = StyleSheet.create({
  column: {alignItems: 'center', justifyContent: 'center', padding: 24},
  empty: {flex: 1, alignItems: 'center', justifyContent: 'center'},
  picture: {width: normalize(236), height: normalize(236)},
  text: {
    marginTop: 16,
    fontSize: normalize(18),
    fontWeight: '400',
    textAlign: 'center',
    color: colors.color_202124,
  },
  failed: {marginTop: 0, marginBottom: 16},
  loading: {fontWeight: '500'},
});
