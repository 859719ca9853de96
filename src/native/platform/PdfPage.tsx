import type {ComponentType} from 'react';

/** Only iOS draws these documents inside a page; elsewhere they open in a viewer of their own. */
export const PdfPage = undefined as ComponentType<{uri: string}> | undefined;
