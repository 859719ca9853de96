import type {ComponentType} from 'react';

interface GalleryItem {
  /** The title of the page. `?gallery=Icons` in the URL opens the page "Icons". */
  title: string;
  load: () => ComponentType;
}

/** The pages of the gallery. Each shows a group of components. */
export const galleryItems: GalleryItem[] = [
  {title: 'Icons', load: () => require('./IconSamples').IconSamples},
  {title: 'Glyphs', load: () => require('./IconSamples').GlyphSamples},
  {title: 'Drawings', load: () => require('./IconSamples').DrawingSamples},
  {title: 'Avatars', load: () => require('./AvatarSamples').AvatarSamples},
  {title: 'Controls', load: () => require('./ControlSamples').ControlSamples},
  {title: 'Empty states', load: () => require('./ControlSamples').EmptyStateSamples},
  {title: 'Compose bar', load: () => require('./ComposeSamples').ComposeSamples},
  {title: 'Sheets', load: () => require('./SheetSamples').SheetSamples},
  {title: 'Messages', load: () => require('./MessageSamples').MessageSamples},
  {title: 'Posts', load: () => require('./MessageSamples').PostSamples},
  {title: 'Recipients', load: () => require('./ChatSamples').RecipientSamples},
  {title: 'Participants', load: () => require('./ChatSamples').ParticipantSamples},
  {title: 'Chat options', load: () => require('./ChatSamples').ChatOptionsSamples},
  {title: 'Forwarding', load: () => require('./ChatSamples').ForwardSamples},
  {title: 'Table row', load: () => require('./TableRowSample').TableRowSample},
  {title: 'Document comments', load: () => require('./DocumentSamples').DocumentSamples},
  {title: 'Templates', load: () => require('@/assistant/gallery/TemplateSamples').TemplateSamples},
  {title: 'Assistant', load: () => require('@/assistant/gallery/TemplateSamples').BubbleSamples},
  {title: 'Results', load: () => require('@/assistant/gallery/TemplateSamples').ResultSamples},
  {title: 'Found lists', load: () => require('@/assistant/gallery/FoundListSamples').FoundListSamples},
  {title: 'Full lists', load: () => require('@/assistant/gallery/FullListSamples').FullListSamples},
  {title: 'Home panel', load: () => require('@/assistant/gallery/HomePanelSamples').HomePanelSamples},
  {title: 'Chat parts', load: () => require('@/assistant/gallery/ChatPartSamples').ChatPartSamples},
];
