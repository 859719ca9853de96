import type {ViewStyle} from 'react-native';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';

/** The template types of the assistant's answers, as the bot's server names them. */
export const TemplateType = {
  PICK_SLOT_TEMPLATE: 'pick_slot_template',
  MEETING_CONFIRMATION: 'meeting_confirmation',
  FORM_ACTIONS: 'form_actions',
  CALENDAR_EVENTS: 'calendar_events',
  CANCEL_CALENDAR_EVENTS: 'cancel_calendar_events',
  QUICK_REPLIES: 'quick_replies',
  BUTTON: 'button',
  TASK_LIST_PREVIEW: 'task_list_preview',
  START_TIMER: 'start_timer',
  TASK_LIST_FULL_PREVIEW: 'task_list_full_preview',
  HIDDEN_DIALOG: 'hidden_dialog',
  ZOLVA_CONTACT_LOOKUP: 'zolva_contact_lookup',
  ZOLVA_SEARCH_CAROUSEL: 'zolva_search_carousel',
  SESSION_EXPIRED: 'session_expired',
  SUMMARY_HELP: 'Summary_Help',
  FILES_SEARCH_CAROUSEL: 'files_search_carousel',
  ANNOUNCEMENT_CAROUSEL: 'announcement_carousel',
  ARTICLES_ZOLVA_CAROUSEL: 'zolva_carousel',
  ZOLVA_WELCOME_SUMMARY: 'zolva_welcome_summary',
  ZV_SWITCH_SKILL: 'zv_switch_skill',
  TABLE: 'table',
  ZV_SKILL_RESPONSE: 'zv_skill_response',
  ZOLVA_UNIVERSAL_SEARCH: 'zolva_universal_search',
  MINI_TABLE: 'mini_table',
  BAR_CHART: 'barchart',
  PIE_CHART: 'piechart',
  LINE_CHART: 'linechart',
  CAROUSEL: 'carousel',
  LIST: 'list',
  SEARCH: 'search',
  TEXT: 'text',
  DROPDOWN: 'dropdown_template',
  LIKE_DISLIKE: 'like_dislike',
  FORM: 'form_template',
  ADVANCED_MULTI_SELECT: 'advanced_multi_select',
  TABLE_LIST: 'tableList',
  LIST_VIEW: 'listView',
  FEEDBACK: 'feedbackTemplate',
  LIST_WIDGET: 'listWidget',
  ADVANCED_LIST: 'advancedListTemplate',
  CARD: 'cardTemplate',
  PROPOSE_TIMES: 'proposeTimes',
  DEFAULT_CARD: 'default_card_template',
  ADVANCED_MULTI_LIST: 'advancedMultiListTemplate',
  QUICK_REPLIES_WELCOME: 'quick_replies_welcome',
  DATE_TEMPLATE: 'dateTemplate',
  ZOLVA_LISTVIEW_VIEW_MORE: 'zolva_listview_view_more_HR',
  DATERANGE_TEMPLATE: 'daterange',
  GENERIC_BUTTON_TEMPLATE: 'generic_button_template',
  ATTENDEE_SLOTS_TEMPLATE: 'attendee_slots_template',
  TASK_DISAMBIGUATION_TEMPLATE: 'task_disambiguation',
} as const;

export const LIST_TEMPLATE_TYPES = {NORMAL: 'normal', DEFAULT: 'default'} as const;
export const ICON_SHAPE = {CIRCLE_IMG: 'circle-img'} as const;

export const STYLE_CONSTANTS = {
  WIDTH: 0.5,
  COLOR: '#E0E1E9',
  RADIUS: 6,
  TEXT_COLOR: colors.color_202124,
  TEXT_SIZE: normalize(15),
} as const;
export const BORDER = {...STYLE_CONSTANTS, WIDTH: 0.8} as const;

/** The border of the bot's messages. All corners are rounded, except the one at the bottom start. */
export const BOT_BORDER_STYLE: ViewStyle = {
  borderColor: STYLE_CONSTANTS.COLOR,
  borderTopStartRadius: STYLE_CONSTANTS.RADIUS,
  borderTopEndRadius: STYLE_CONSTANTS.RADIUS,
  borderBottomEndRadius: STYLE_CONSTANTS.RADIUS,
  borderBottomStartRadius: 0,
};
