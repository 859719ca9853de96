import {fieldsOf} from '@/lib/fromOthers';
import {ArticleRow} from '../templates/ArticleRow';
import {RecordList} from './RecordList';
import type {PlainViewMoreProps} from './viewMoreProps';

/** All articles of an answer. */
export const ArticlesViewMoreScreen = ({route}: PlainViewMoreProps) => (
  <RecordList
    route={route}
    recordsOf={({aticlesPayload}) => fieldsOf(aticlesPayload).elements}
    renderRecord={(article, report) => <ArticleRow article={article} onPress={report} />}
  />
);
