import {objectsOf, type Fields} from '@/lib/fromOthers';
import {ArticleRow} from './ArticleRow';
import {Excerpt} from './Excerpt';
import type {TemplateProps} from './templateProps';

interface Props extends TemplateProps {
  articlesPayload?: Fields;
}

/** The first article of an answer, with a link to the others. */
export const ArticlesCarouselTemplateView = ({
  articlesPayload,
  template_type,
  onListItemClick,
  onViewMoreClick,
}: Props) => (
  <Excerpt
    records={objectsOf<Fields>(articlesPayload?.elements)}
    limit={1}
    renderRecord={one => <ArticleRow article={one} onPress={() => onListItemClick?.(template_type, one)} />}
    onMore={() => onViewMoreClick?.(template_type, articlesPayload)}
    style={{borderRadius: 8}}
  />
);
