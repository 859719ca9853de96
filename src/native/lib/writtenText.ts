import {decode} from './htmlEntities';

interface Part {
  componentType?: string;
  componentBody?: string;
}

/** Returns the text that the user has typed in a message, post or comment. */
export const writtenText = (parts: readonly Part[]) =>
  parts
    .filter(({componentType}) => componentType === 'text')
    .map(({componentBody}) => decode(componentBody ?? ''))
    .join('\n');
