import type {Person} from '../organisation/types';
import type {World} from '../world';

const STATUS: Record<string, string> = {
  '10': 'Open',
  '20': 'In Progress',
  '30': 'Completed',
  '40': 'On hold',
};

/** What the assistant says: a plain text, or a record that the app draws as a template. */
export function answerTo(
  {organisation, views}: World,
  person: Person,
  words: string,
  _params: unknown,
): object {
  const asked = words.toLowerCase();
  const template = (payload: {template_type: string; text?: string} & Record<string, unknown>) => ({
    text: payload.text,
    payload,
  });

  if (/meeting|calendar/.test(asked)) {
    const start = new Date().setHours(0, 0, 0, 0);
    const end = start + 86400_000 - 1;
    const elements = [...organisation.meetings.values()]
      .filter(meeting => meeting.start <= end && meeting.end > start && !meeting.slots)
      .filter(({attendees}) => attendees.some(guest => guest.emailId === person.emailId))
      .sort((one, other) => one.start - other.start)
      .map(meeting => ({
        ...views.meeting(meeting, person),
        attendees: meeting.attendees.map(({name, emailId}) => ({name: name ?? emailId, email: emailId})),
      }));
    if (!elements.length) return {text: 'Nothing in your calendar today. Enjoy the quiet!'};
    return template({
      template_type: 'calendar_events',
      text: 'Here is your day:',
      cursor: {start, end},
      elements,
    });
  }
  if (/task/.test(asked)) {
    const elements = [...organisation.tasks.values()]
      .filter(task => task.assignTo.includes(person.id))
      .map(({id, title, status, dOn, assignTo}) => ({
        id,
        title,
        status: STATUS[status],
        dueDate: dOn,
        assignee: assignTo.map(views.person),
        type: 'clientCall',
      }));
    if (!elements.length) return {text: 'You have no tasks. Well done!'};
    return template({template_type: 'task_list_full_preview', text: 'These are your tasks:', elements});
  }
  const colleague = organisation
    .colleagues(person)
    .find(({fN, id}) => id !== person.id && asked.includes(fN.toLowerCase()));
  if (colleague) {
    const {fN, lN, color, jTitle, dept, manager, empId, phoneNo, emailId} = colleague;
    const card = {
      fN,
      lN,
      color,
      title: jTitle,
      department: dept,
      manager,
      empId,
      phones: [{type: 'work', value: phoneNo}],
      emails: [{type: 'work', value: emailId}],
    };
    return template({template_type: 'zolva_contact_lookup', text: `This is ${fN}:`, elements: [card]});
  }
  const choices = ['What meetings do I have today?', 'Show my tasks'].map(title => ({
    content_type: 'text',
    title,
    payload: title,
  }));
  const greeting = /^(hi|hello|hey|startover)\b/.test(asked) ? `Hello ${person.fN}! ` : '';
  return template({
    template_type: 'quick_replies',
    text: `${greeting}I can tell you about your meetings, your tasks and your colleagues.`,
    quick_replies: choices,
  });
}
