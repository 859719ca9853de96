import {Component, createRef} from 'react';
import {BottomUpModalShare} from './BottomUpModalShare';
import {EmojiGrid} from './EmojiGrid';

interface Props {
  /** Told each emoji that is tapped, as the picture of a room or workspace; the host closes the sheet. */
  uploadEmoji: (picture: {logo: {type: 'emoji'; val: {category: string; unicode: string}}}) => void;
}

/** Offers the emoji as pictures for a room or a workspace. */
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
