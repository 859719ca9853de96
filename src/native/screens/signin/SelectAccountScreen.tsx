import {useState} from 'react';
import {StyleSheet, View} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';
import {useTranslation} from 'react-i18next';
import {useDispatch, useSelector} from 'react-redux';
import {OverlayLoader} from '@/components/OverlayLoader';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {accountActions} from '@/store/actions/signin';
import type {RootState} from '@/store/rootReducer';
import {AccountPickerList, type TeamAccount} from './AccountPickerList';
import {AuthHeader} from './AuthHeader';
import {authScreenStyles} from './AuthScreen';
import {useRequest} from './useRequest';

/** Asks the user which of their teams to open. */
export function SelectAccountScreen() {
  const {t} = useTranslation();
  const dispatch = useDispatch();
  const loginResponse = useSelector(({auth}: RootState) => auth.loginResponse);
  // `useState` keeps the list of teams, because the response to `choose` replaces `loginResponse` in the
  // store and contains no list.
  const [{userAccounts, session}] = useState<{userAccounts: TeamAccount[]; session: string}>(
    loginResponse?.userAccounts ? loginResponse : {userAccounts: [], session: ''},
  );
  const {isWaiting, ask} = useRequest();

  const choose = ({accountId, accountName: emailId}: TeamAccount) =>
    ask(callback => dispatch(accountActions.createTokenForAccount({accountId, session, emailId}, callback)));

  return (
    <SafeAreaView style={styles.screen}>
      <AuthHeader currentScreenName={t('selectAccount')} />
      <View style={[authScreenStyles.globalInnerRootStyle, styles.content]}>
        <Text style={styles.text}>{t('selectAccountDesc')}</Text>
        <AccountPickerList data={userAccounts} onItemClick={choose} />
      </View>
      <OverlayLoader visible={isWaiting} color={colors.blue} />
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  screen: {flex: 1, backgroundColor: 'white'},
  content: {flex: 1},
  text: {
    marginBottom: 40,
    fontSize: normalize(18),
    lineHeight: normalize(25),
    color: colors.zolvaGray,
    textAlign: 'center',
  },
});
