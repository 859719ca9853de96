import {fieldsOf} from '@/lib/fromOthers';
import {ArticleRow} from '../templates/ArticleRow';
import {RecordList, type RecordListProps} from './RecordList';

/** Every article of an answer. */
export const ArticlesViewMoreScreen = ({route}: RecordListProps) => (
  <RecordList
    route={route}
    recordsOf={({aticlesPayload}) => fieldsOf(aticlesPayload).elements}
    renderRecord={(article, report) => <ArticleRow article={article} onPress={report} isPlain />}
  />
);
