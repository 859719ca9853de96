/** The filters of the list, in the order shown. `entity` is sent to the server. */
export const notificationFilterOptions = [
  {id: 'everything', entity: '', text: 'Everything', icon: 'DR_Everything'},
  {id: 'priority', entity: 'priority', text: 'Priority Alerts', icon: 'Tip'},
  {id: 'posts', entity: 'posts', text: 'Discussions', icon: 'Discussion_Icon'},
  {id: 'ws', entity: 'ws', text: 'Workspaces', icon: 'Workspaces'},
];
export type NotificationFilter = (typeof notificationFilterOptions)[number];

export const NOTIFICATIONS_PER_PAGE = 20;

/** Returns the query string of a page. The first page needs no offset. */
export function listParams({entity}: NotificationFilter, offset = 0): string {
  const wishes = [
    entity && `entity=${entity}`,
    offset > 0 && `offSet=${offset}&limit=${NOTIFICATIONS_PER_PAGE}`,
  ].filter(Boolean);
  return wishes.length > 0 ? `?${wishes.join('&')}` : '';
}
