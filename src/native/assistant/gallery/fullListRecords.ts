const HOUR = 3600_000;

/** Returns sample tasks with due dates before and after `now`. */
export function taskListRecord(now: number) {
  const me = {_id: 'me', fN: 'Alex', lN: 'Reed'};
  const mira = {_id: 'mira', fN: 'Mira', lN: 'Lindholm'};
  const task = (id: string, title: string, hours: number, status: string, assignee = me) => ({
    id,
    title,
    status,
    dueDate: now + hours * HOUR,
    assignee,
    owner: me,
  });
  return {
    elements: [
      {
        taskData: [
          task('guide', 'Translate the guide', 99, 'Open', mira),
          task('venue', 'Book the venue', -1, 'OPEN'),
          task('notes', 'Write the release notes', 20, 'In Progress'),
          task('stickers', 'Order the stickers', -70, 'Close', mira),
        ],
        buttons: [{title: 'Close tasks', payload: 'close'}, {title: 'Change due date'}],
      },
    ],
  };
}

/** Returns a meeting form with the given time slots. */
export const formRecord = (slots: object[]) => ({
  form_actions: [{title: 'Other times', customData: {all_slots: [{slots}, {slots: []}]}}],
});
