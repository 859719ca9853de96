import {useState} from 'react';
import {StyleSheet, View} from 'react-native';
import {Image} from 'expo-image';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {shortName, type NamedPerson} from '@/lib/names';
import {normalize} from '@/lib/normalize';

/** A large profile picture. If it can't be loaded, the first letter of the name is shown. */
export function MemberImage({member, url}: {member: NamedPerson; url: string}) {
  const [state, setState] = useState<'loading' | 'there' | 'missing'>('loading');
  return (
    <View style={styles.block}>
      {state === 'missing' ? (
        <View style={[styles.circle, styles.disc]}>
          <Text style={styles.letter}>{shortName(member)[0]}</Text>
        </View>
      ) : (
        <Image
          source={url}
          cachePolicy="memory-disk"
          onLoad={() => setState('there')}
          onError={() => setState('missing')}
          style={[styles.circle, state === 'loading' && styles.hidden]}
        />
      )}
    </View>
  );
}

const SIDE = 120;

const styles = StyleSheet.create({
  block: {height: 180, alignItems: 'center', justifyContent: 'center', backgroundColor: '#DADCE0'},
  circle: {width: SIDE, height: SIDE, borderRadius: SIDE / 2, borderWidth: 2, borderColor: 'white'},
  hidden: {opacity: 0},
  disc: {alignItems: 'center', justifyContent: 'center', backgroundColor: 'white'},
  letter: {fontSize: normalize(48), color: colors.color_202124},
});
