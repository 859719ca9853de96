import {Component, createRef} from 'react';
import {BottomUpModalShare} from './BottomUpModalShare';
import {EmojiGrid} from './EmojiGrid';

interface Props {
  /**
   * Called with the chosen emoji, in the format of a room's or workspace's picture. This function must also
   * close the sheet.
   */
  uploadEmoji: (picture: {logo: {type: 'emoji'; val: {category: string; unicode: string}}}) => void;
}

/** A sheet in which the user chooses an emoji as the picture of a room or workspace. */
export class BoardProfilePicture extends Component<Props> {
  private sheet = createRef<BottomUpModalShare>();

  open = () => this.sheet.current?.open();
  close = () => this.sheet.current?.close();

  render() {
    return (
      <BottomUpModalShare ref={this.sheet} height={470}>
        <EmojiGrid
          onChoose={({category, unicode}) =>
            this.props.uploadEmoji({logo: {type: 'emoji', val: {category, unicode}}})
          }
        />
      </BottomUpModalShare>
    );
  }
}
