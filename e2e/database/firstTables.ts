/** The tables and columns of schema version 1. Never change them: every later change is a migration. */
export const firstTables: Record<string, string> = {
  ReplyTos: 'messageId boardId message threadId type',
  Messages:
    'encrypted clientId messageId from_id author_id board_id highImportance name desc logo boardId boardClientId views sentOn sortTime deliveredOn isSender secureEmail forward memo deepRecalled state messages unread groupMessage componentsCount namespaceId isPolicySet retentionState messageState remind replyTo sad shock like laugh anger unlike likeCount unlikeCount sadCount laughCount angerCount shockCount msgNo isEdited linkPreviews mentions everyoneMentioned dirty sync updated_at',
  Reminders: 'userId remindAt',
  Payloads: 'url',
  Reactions: 'rAt userId _id',
  LinkPreviews: 'title description source url type site image video',
  Videos: 'url secureUrl type width height',
  Contacts: 'accountId fN lN emailId phoneNo color icon orgId updated_at',
  Components:
    'componentId componentType componentBody componentThumbnails componentData componentSize componentLength thumbnailURL componentFileId localFilePath message_id post_id fileMeta_id uploadItem_id',
  ComponentThumbnails: 'url localFilePath',
  ComponentDatas: 'eventType filename',
  EventInitiators: 'userId firstName lastName threadSubject emailId boardSubject boardDesc topicName',
  TemplateDatas: 'variables',
  QueryItems: 'moreAvailable laMod lastBoardSortTime icon name filter index active updated_at',
  Badges: 'nAll nChats nDiscussion nStarred nMuted nUnread nVantu nWorkspaces updated_at',
  Settings:
    'threadOwner topicName messagesCount lockParticipants lockTopicName threadEmailId createdOn type secureEmail groupChat',
  Notifications: 'mute',
  Actions: 'on till',
  Likes: 'rAt userId',
  Posts:
    'postId clientId messageState postType author_id rcm_post_id from_id board_id boardId parentId namespaceId commentCount like sad shock laugh anger unlike linkPreviews read isPostedAsTeam isEdited policy location lastModified sortTime lastModifiedBy createdOn deliveredOn state metaType wsId orgId remind actionCount encrypted hasHistory disabledLike disabledComment disabledOptions postNumber retentionState classification likeCount unlikeCount sadCount laughCount angerCount shockCount isFollowing readCount moreAvailable updated_at mentions everyoneMentioned commentorCount',
  Boards:
    '_id clientId name meta desc logo allPWSMembers allPBMembers isAllMembers creator_id owner_id wsId namespaceId isActive isMember activity_id membersCount laMod sortTime memberLastModified isEmailEnabled emailId friendlyAliasEmailId lastModified createdOn lastModifiedBy type link payload allEmailIds access isTopicMember notifications unreadCount lastReadId firstUnreadTimestamp hasDraftPost isNew wsMembersAccess star moreAvailable workspace_id boardState updated_at isObc poc',
  Activities: 'board_id message_id post_id updated_at',
  BoardMembers:
    'memberId access contact_id owner_board_id creator_board_id member_board_id recent_member_board_id',
  Members:
    'memberId contact_id member_message_id rcm_post_id author_message_id from_message_id author_post_id from_post_id ws_createdBy_id owner_ws_id',
  Links: 'linkId scope access shareUrl',
  Workspaces:
    'wsId settings type category requesttojoin status name namelower owner_id createdBy_id color logo orgId createDate modifiedDate memberLastModified modifiedBy link desc geoFenceDetails userStatus membersCount lMod sortTime hidden isWSStarred counter moreAvailable layout portal updated_at isMember',
  WSSettings:
    'wsId allowExternalDomainUsers allowExternalDomains allowNonManagedDomainUsers isDefaultAddMembers',
  WSUserSettings: 'all roles members',
  WSNotificationSettings: 'enable customSetting forceApply',
  WSTeamChatSettings: 'directMessages groupMessages',
  WSCounters: 'disb docb emwb taskb tabb',
  AppControlPermissions: 'userId licenseId role managedBy emailId storage applicationControl',
  Profiles:
    'fN lN color icon dept jTitle empId designation phoneNo manager orgId emailId isOnboarded workTimeZone workTimeZoneCity workTimeZoneOffset weatherUnit zvIdentity onboarding nPrefs speakerIcon usageLimits updated_at',
  NPrefs: 'sound dndTill',
  Onboardings: 'android ios knwPortal plugin skillStore sta web nEmails',
  WorkHours: 'a s e ua start end profile_id',
  Logos: 'type',
  Emojis: 'category unicode',
  Sizes: 'size url',
  FileMetas:
    'rId downloadStatus duration encryptionStatus fileExtension fileId fileName fileExtn fileSize fileType fileCopyUri filePath uri hash thumbnailURL component_id',
  UploadItem:
    'cookie expiresOn fileContext fileName fileExtn fileToken mergeStatus numberOfChunks uploadStatus component_id',
  Chunks: 'uploadItem_id chunkOffset chunkNumber chunkSize chunkStatus',
  MessageUploadItems: 'itemId priority progress retryCount',
  PostUploadItems: 'itemId priority progress retryCount',
  Items: 'rId type body sync updated_at',
};
