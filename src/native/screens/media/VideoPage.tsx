import {useWindowDimensions} from 'react-native';
import type {Ref} from 'react';
import {useFileAddress} from '@/components/message/useFileAddress';
import {OverlayVideoPlayer} from '@/components/VideoPlayer/OverlayVideoPlayer';
import {normalize} from '@/lib/normalize';

interface Props {
  player?: Ref<OverlayVideoPlayer>;
  path?: string;
  poster?: string;
  /** The height of everything above and below the video. */
  spareHeight: number;
}

/** A page with a video player. The video doesn't start by itself. */
export function VideoPage({player, path, poster, spareHeight}: Props) {
  const {width, height} = useWindowDimensions();
  const uri = useFileAddress(path);
  const picture = useFileAddress(poster);
  if (!uri) return null;
  return (
    <OverlayVideoPlayer
      ref={player}
      source={{uri}}
      poster={picture}
      style={{width: width - normalize(15), height: height - normalize(spareHeight)}}
      autoPlay={false}
      playInBackground={false}
      showHeader={false}
      showSeeking10SecondsButton={false}
      showCoverButton
      showFullScreenButton
      showSettingButton={false}
      showMuteButton
    />
  );
}
