import {useEffect, useState} from 'react';
import {isAddress} from '@/platform/audioPlayer';
import {fileUri} from '@/platform/files';

/** Returns the URL for a local path, because views can't show a path. A URL is returned unchanged. */
export function useFileAddress(path = ''): string | undefined {
  const [found, setFound] = useState<{path: string; uri?: string}>();
  const isReady = !path || isAddress(path);
  useEffect(() => {
    if (isReady) return;
    let isWanted = true;
    fileUri(path).then(
      uri => isWanted && setFound({path, uri}),
      () => {},
    );
    return () => void (isWanted = false);
  }, [path, isReady]);
  if (isReady) return path || undefined;
  return found?.path === path ? found.uri : undefined;
}
