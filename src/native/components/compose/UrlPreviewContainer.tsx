import {Component, createRef} from 'react';
import {StyleSheet} from 'react-native';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {RNUrlPreview, type RNUrlPreviewProps} from './RNUrlPreview';

interface Props extends Pick<RNUrlPreviewProps, 'onLoad' | 'onError' | 'onDeleteClick'> {
  url?: string;
}

/** Shows the preview of one link. The compose bar sets the link with `setUrl`. */
export class UrlPreviewContainer extends Component<Props, {url?: string}> {
  state: {url?: string} = {};
  private card = createRef<RNUrlPreview>();

  componentDidMount() {
    this.setUrl(this.props.url);
  }

  setUrl = (url?: string | null) => {
    const card = this.card.current;
    if (!url) card?.hidePreview();
    else if (url !== card?.link) card?.getPreview(url);
    this.setState({url: url || undefined});
  };

  render() {
    const {url} = this.state;
    if (!url) return null;
    const {onLoad, onError, onDeleteClick} = this.props;
    return (
      <RNUrlPreview
        ref={this.card}
        text={url}
        titleNumberOfLines={1}
        descriptionNumberOfLines={3}
        imageStyle={styles.image}
        titleStyle={styles.title}
        descriptionStyle={styles.description}
        onLoad={onLoad}
        onError={onError}
        onDeleteClick={onDeleteClick}
      />
    );
  }
}

const styles = StyleSheet.create({
  image: {width: 90, height: 57, borderRadius: 5, alignSelf: 'center'},
  title: {fontSize: normalize(14), fontWeight: 'bold'},
  description: {fontSize: normalize(14), color: colors.color_202124},
});
