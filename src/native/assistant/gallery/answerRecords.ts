export type Fields = Record<string, any>;

const HOUR = 3600_000;
const DAY = 24 * HOUR;

/** Returns sample data for some template types, with dates around `now`. `icon` returns an emoji's URL. */
export function answerRecords(now: number, icon: (code: string) => string): Record<string, Fields> {
  const link = (address: string) => ({customData: {redirectUrl: {mob: `https://example.com/${address}`}}});
  const email = (subject: string, daysAgo: number, more: Fields = {}) => ({
    subject,
    date: now - daysAgo * DAY,
    from: 'Hana Bell <hana@venue.test>',
    desc: 'Please **sign** until Friday, so that we can keep the date for you.',
    attachments: [],
    buttons: [{action: 'EMAIL_REDIRECT', ...link('mail')}],
    ...more,
  });
  const emails = [
    email('Contract for the venue', 0, {attachments: ['contract.pdf']}),
    email('Menu for the evening', 1, {desc: ''}),
    email('How to find us', 4),
    email('Your request', 30),
  ];
  const file = (fileName: string, fileType: string, daysAgo: number) => ({
    fileName,
    fileType,
    sharedBy: 'Mira Lindholm',
    lastModified: now - daysAgo * DAY,
    buttons: [link('file')],
  });
  const files = [
    file('Release plan.pdf', 'pdf', 0),
    file('Budget.xlsx', 'xlsx', 3),
    file('Guests.docx', 'docx', 12),
    file('Teaser.mp4', 'mp4', 40),
  ];
  const announcement = (title: string, daysAgo: number, sharedList: Fields[]) => ({
    owner: {fN: 'Omar', lN: 'Haddad'},
    lastMod: now - daysAgo * DAY,
    sharedList,
    title: `**${title}**`,
    desc: 'Everybody is welcome. Bring a friend!',
    nComments: 3,
    nLikes: 12,
  });
  const card = (code: string, title: string, subtitle: string, buttons: string[]) => ({
    image_url: icon(code),
    title,
    subtitle,
    buttons: buttons.map(button => ({type: 'postback', title: button, payload: button})),
  });
  const quarters = ['January to March', 'April to June', 'July to September', 'October to December'];

  return {
    button: {
      text: ' Do you want to keep the old date? ',
      buttons: ['Yes', 'No', 'Ask me tomorrow'].map(title => ({title, payload: title})),
    },
    zolva_search_carousel: {elements: [{emails}]},
    files_search_carousel: {elements: files},
    zolva_universal_search: {
      elements: [
        {type: 'Email', title: 'E-mails', elements: emails},
        {type: 'Files', title: 'Files', elements: files.slice(0, 1)},
        {type: 'Web', title: 'Pages', elements: []},
      ],
    },
    zolva_contact_lookup: {
      text: 'This is Mira:',
      elements: [
        {
          fN: 'Mira',
          lN: 'Lindholm',
          title: 'Product manager',
          color: '#8E44AD',
          phones: [
            {type: 'Work', value: '+46 8 555 010 20'},
            {type: 'Mobile', value: '+46 70 555 01 21'},
          ],
          emails: [{type: 'Work', value: 'mira@northwind.test'}],
          department: 'Product',
          manager: 'Omar Haddad',
          empId: 1042,
          address: 'Harbour Street 5, Stockholm',
        },
      ],
    },
    announcement_carousel: {
      elements: [
        announcement('Summer party', 0, [{name: 'Everybody'}]),
        announcement('The canteen has a new menu', 1, [{name: 'Stockholm office'}]),
        announcement('New colleagues', 3, []),
        announcement('Fire drill', 20, []),
      ],
    },
    zolva_carousel: {
      elements: [
        {
          title: 'How to plan a launch',
          desc: 'A list for the weeks before, _and one for the day itself_. Read it before you invite people.',
          lastMod: now - 5 * DAY,
          nViews: 230,
          imageUrl: icon('1f680'),
        },
        {title: 'How to book a room', desc: 'In three steps', lastMod: now - 9 * DAY, nViews: 18},
      ],
    },
    zolva_welcome_summary: {
      elements: [
        {
          title: 'Good morning, Mira',
          message: 'A clear day, and three things wait for you.',
          weather: {icon: icon('2600'), temp: '21°c'},
          actionItems: [
            ['meeting', '2 meetings today', 'Show my meetings'],
            ['meetingReq', '1 meeting request', 'Show my meeting requests'],
            ['form', '4 notifications', 'open_bell_notifications'],
            ['overdue', '1 overdue task', 'Show my overdue tasks'],
            ['upcoming_tasks', '3 tasks this week', 'Show my tasks'],
            ['email', '7 unread e-mails', 'Show my unread e-mails'],
            ['other', 'Nothing else', ''],
          ].map(([iconId, title, payload]) => ({iconId, title, payload})),
        },
      ],
    },
    zv_switch_skill: {text: 'Travel'},
    session_expired: {text: 'A new conversation'},
    zv_skill_response: {text: 'Train 42  leaves at 9:05.\nTrack 3.'},
    table: {
      text: 'Rooms that are free now:',
      columns: [['Room'], ['Floor'], ['Seats'], ['Equipment'], ['Responsible']],
      elements: [
        {Values: ['Harbour', 2, 12, 'Screen, camera', 'Mira Lindholm']},
        {Values: ['Lighthouse', 5, 4, 'Whiteboard', 'Omar Haddad']},
        {Values: ['Island', 1, 30]},
      ],
    },
    mini_table: {
      elements: [
        {
          primary: ['Harbour room'],
          additional: [
            ['Seats', 12],
            ['Free until', '2 PM'],
          ],
        },
      ],
    },
    barchart: {
      text: 'Tickets by quarter:',
      X_axis: quarters,
      elements: [
        {title: 'Opened', values: [120, 180, 90, 140]},
        {title: 'Closed', values: [100, 170, 110, 120]},
        {title: 'Reopened', values: [8, 21, 0, 14]},
      ],
    },
    piechart: {
      text: 'Where the budget goes:',
      pie_type: 'donut',
      elements: [
        {title: 'Venue', value: '4200 EUR'},
        {title: 'Food', value: 2600},
        {title: 'Music', value: 1300},
        {title: 'Travel', value: 900},
        {title: 'Stickers', value: 120},
      ],
    },
    linechart: {
      text: 'Visitors by week:',
      elements: [
        {title: 'Web page', values: [12, 30, 26, 44, 61, 58, 80]},
        {title: 'Office', values: [20, 18, 22, 19, 25, 21, 24]},
      ],
    },
    carousel: {
      elements: [
        card('1f3a8', 'Drawing', 'Every **Monday** at 6 PM in the canteen', ['Sign up', 'Ask a question']),
        card('1f3c3', 'Running', 'Wednesdays, whatever the weather', []),
        card('1f3b8', 'Band', 'We are looking for a singer', ['Sign up']),
      ],
    },
    list: {
      elements: [
        {
          image_url: icon('1f4d8'),
          title: 'Handbook',
          subtitle: 'For your first weeks',
          default_action: {type: 'web_url', url: 'https://example.com/handbook'},
        },
        {image_url: '', title: 'House rules', subtitle: 'On paper only'},
      ],
    },
    ...Object.fromEntries(
      [
        'dropdown_template',
        'like_dislike',
        'form_template',
        'tableList',
        'feedbackTemplate',
        'cardTemplate',
        'advanced_multi_select',
        'quick_replies_welcome',
      ].map(kind => [kind, {}]),
    ),
  };
}
