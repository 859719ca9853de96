import type {ComponentType} from 'react';
import {AdvancedListTemplateView} from './AdvancedListTemplateView';
import {AdvancedMultiListTemplateView} from './AdvancedMultiListTemplateView';
import {AttendeeSlotsTemplateView} from './AttendeeSlotsTemplateView';
import {CalendarEventsTemplateView} from './CalendarEventsTemplateView';
import {DateTemplateView} from './DateTemplateView';
import {DefaultCardTemplateView} from './DefaultCardTemplateView';
import {GenericButtonTemplateView} from './GenericButtonTemplateView';
import {ListViewTemplateView} from './ListViewTemplateView';
import {ListWidgetTemplateView} from './ListWidgetTemplateView';
import {MeetingConfirmationTemplateView} from './MeetingConfirmationTemplateView';
import {PickSlotTemplateView} from './PickSlotTemplateView';
import {ProposeTimesTemplateView} from './ProposeTimesTemplateView';
import {TaskDisambiguationTemplateView} from './TaskDisambiguationTemplateView';
import {TaskListFullPreviewTemplateView} from './TaskListFullPreviewTemplateView';
import {TaskListPreviewTemplateView} from './TaskListPreviewTemplateView';
import {TemplateType} from './templateConstants';

/** Kind of template -> what draws it, and the prop that takes its record. */
export const templateTable: Record<string, [view: ComponentType<any>, prop: string]> = {
  [TemplateType.CALENDAR_EVENTS]: [CalendarEventsTemplateView, 'meetingsPayload'],
  [TemplateType.CANCEL_CALENDAR_EVENTS]: [CalendarEventsTemplateView, 'meetingsPayload'],
  [TemplateType.MEETING_CONFIRMATION]: [MeetingConfirmationTemplateView, 'meetingsPayload'],
  [TemplateType.PICK_SLOT_TEMPLATE]: [PickSlotTemplateView, 'pickSlotPayload'],
  [TemplateType.TASK_LIST_PREVIEW]: [TaskListPreviewTemplateView, 'taskListPreviewPayload'],
  [TemplateType.TASK_LIST_FULL_PREVIEW]: [TaskListFullPreviewTemplateView, 'taskListFullPreviewPayload'],
  [TemplateType.DATE_TEMPLATE]: [DateTemplateView, 'datePayload'],
  [TemplateType.DATERANGE_TEMPLATE]: [DateTemplateView, 'datePayload'],
  [TemplateType.TASK_DISAMBIGUATION_TEMPLATE]: [TaskDisambiguationTemplateView, 'payload'],
  [TemplateType.LIST_VIEW]: [ListViewTemplateView, 'payload'],
  [TemplateType.ADVANCED_LIST]: [AdvancedListTemplateView, 'payload'],
  [TemplateType.ADVANCED_MULTI_LIST]: [AdvancedMultiListTemplateView, 'payload'],
  [TemplateType.DEFAULT_CARD]: [DefaultCardTemplateView, 'payload'],
  [TemplateType.PROPOSE_TIMES]: [ProposeTimesTemplateView, 'payload'],
  [TemplateType.ATTENDEE_SLOTS_TEMPLATE]: [AttendeeSlotsTemplateView, 'payload'],
  [TemplateType.LIST_WIDGET]: [ListWidgetTemplateView, 'payload'],
  [TemplateType.GENERIC_BUTTON_TEMPLATE]: [GenericButtonTemplateView, 'payload'],
};
