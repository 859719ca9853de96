import {Model} from '@nozbe/watermelondb';
import {date, field} from '@nozbe/watermelondb/decorators';
import {tableNames} from '../tableNames';
import {table, type Columns} from './table';

/**
 * Tables that are part of the schema but stay empty. Their data is stored as JSON in the records that it
 * belongs to.
 */
const EMPTY_TABLES = {
  ReplyTos: {messageId: 'string', boardId: 'string', message: 'string', threadId: 'string', type: 'string'},
  Reminders: {userId: 'string', remindAt: 'number'},
  Payloads: {url: 'string'},
  Reactions: {rAt: 'date', userId: 'string', _id: 'string'},
  LinkPreviews: {
    title: 'string',
    description: 'string',
    source: 'string',
    url: 'string',
    type: 'string',
    site: 'string',
    image: 'string',
    video: 'string',
  },
  Videos: {url: 'string', secureUrl: 'string', type: 'string', width: 'string', height: 'string'},
  ComponentThumbnails: {url: 'string', localFilePath: 'string'},
  ComponentDatas: {eventType: 'string', filename: 'string'},
  EventInitiators: {
    userId: 'string',
    firstName: 'string',
    lastName: 'string',
    threadSubject: 'string',
    emailId: 'string',
    boardSubject: 'string',
    boardDesc: 'string',
    topicName: 'string',
  },
  TemplateDatas: {variables: 'string'},
  Settings: {
    threadOwner: 'string',
    topicName: 'string',
    messagesCount: 'number',
    lockParticipants: 'boolean',
    lockTopicName: 'boolean',
    threadEmailId: 'string',
    createdOn: 'string',
    type: 'number',
    secureEmail: 'boolean',
    groupChat: 'boolean',
  },
  Notifications: {mute: 'string'},
  Actions: {on: 'boolean', till: 'date'},
  Likes: {rAt: 'date', userId: 'string'},
  Links: {linkId: 'string indexed', scope: 'string', access: 'number', shareUrl: 'string'},
  WSSettings: {
    wsId: 'string indexed',
    allowExternalDomainUsers: 'boolean',
    allowExternalDomains: 'string',
    allowNonManagedDomainUsers: 'boolean',
    isDefaultAddMembers: 'boolean',
  },
  WSUserSettings: {all: 'boolean', roles: 'string', members: 'string'},
  WSNotificationSettings: {enable: 'boolean', customSetting: 'string', forceApply: 'boolean'},
  WSTeamChatSettings: {directMessages: 'boolean', groupMessages: 'boolean'},
  WSCounters: {disb: 'number', docb: 'number', emwb: 'number', taskb: 'number', tabb: 'number'},
  AppControlPermissions: {
    userId: 'string indexed',
    licenseId: 'string',
    role: 'string',
    managedBy: 'string',
    emailId: 'string',
    storage: 'string',
    applicationControl: 'string',
  },
  NPrefs: {sound: 'string', dndTill: 'date'},
  Onboardings: {
    android: 'number',
    ios: 'number',
    knwPortal: 'number',
    plugin: 'number',
    skillStore: 'number',
    sta: 'number',
    web: 'number',
    nEmails: 'number',
  },
  Logos: {type: 'string'},
  Emojis: {category: 'string', unicode: 'string'},
  Sizes: {size: 'string', url: 'string'},
  MessageUploadItems: {
    itemId: 'string indexed',
    priority: 'number',
    progress: 'number',
    retryCount: 'number',
  },
  PostUploadItems: {itemId: 'string indexed', priority: 'number', progress: 'number', retryCount: 'number'},
} satisfies Partial<Record<keyof typeof tableNames, Columns>>;

type EmptyTable = keyof typeof EMPTY_TABLES;

export const emptyTable = (name: EmptyTable) => table(tableNames[name], EMPTY_TABLES[name]);

export function emptyClass(name: EmptyTable): typeof Model {
  const modelClass = class extends Model {
    static table = tableNames[name];
  };
  for (const [column, spec] of Object.entries(EMPTY_TABLES[name])) {
    const property = (spec === 'date' ? date : field)(column) as PropertyDecorator;
    Object.defineProperty(
      modelClass.prototype,
      column,
      property(modelClass.prototype, column) as unknown as PropertyDescriptor,
    );
  }
  return modelClass;
}
