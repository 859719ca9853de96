import {fieldsOf, objectsOf, textOf, type Fields} from './fromOthers';

/** Returns the URL of a board's or workspace's picture, if its logo is a picture. */
export function logoPicture(logo: unknown): string | undefined {
  const {type, val} = fieldsOf(logo);
  if (type !== 'link') return undefined;
  const {thumbnails, thumbnailURL} = fieldsOf(val);
  const all = objectsOf<Fields>(thumbnails) ?? [];
  return (
    textOf((all.find(({size}) => size === 'smaller') ?? all[0])?.url) || textOf(thumbnailURL) || undefined
  );
}
