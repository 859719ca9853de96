/** What the list can be narrowed to, in the order of the sheet. The server knows each by its `entity`. */
export const notificationFilterOptions = [
  {id: 'everything', entity: '', text: 'Everything', icon: 'DR_Everything'},
  {id: 'priority', entity: 'priority', text: 'Priority Alerts', icon: 'Tip'},
  {id: 'posts', entity: 'posts', text: 'Discussions', icon: 'Discussion_Icon'},
  {id: 'ws', entity: 'ws', text: 'Workspaces', icon: 'Workspaces'},
];
export type NotificationFilter = (typeof notificationFilterOptions)[number];

export const PAGE = 20;

/** The first page is asked for without an offset. */
export function listParams({entity}: NotificationFilter, offset = 0): string {
  const wishes = [entity && `entity=${entity}`, offset > 0 && `offSet=${offset}&limit=${PAGE}`].filter(
    Boolean,
  );
  return wishes.length > 0 ? `?${wishes.join('&')}` : '';
}
