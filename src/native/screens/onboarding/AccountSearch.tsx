import {StyleSheet} from 'react-native';
import {useTranslation} from 'react-i18next';
import {SearchBox} from '@/components/SearchBox';
import {StepText} from './StepText';

interface Props {
  searchName: string;
  onChange: (text: string) => void;
}

/** The title and the search box above the list of teams. */
export function AccountSearch({searchName, onChange}: Props) {
  const {t} = useTranslation();
  return (
    <>
      <StepText title={t('findAndJoin')} text={t('chooseAccount')} />
      <SearchBox
        value={searchName}
        onChangeText={onChange}
        placeholder={t('Search...')}
        style={styles.search}
      />
    </>
  );
}

const styles = StyleSheet.create({search: {marginHorizontal: 0, marginTop: 0}});
