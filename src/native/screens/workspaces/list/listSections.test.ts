import {listedIn, listSections, narrowTo, withoutOthers} from './listSections';

const all = {id: 'all', title: 'All Workspaces', data: {}};
const clients = {id: 'g1', title: 'Clients', data: {w2: true as const}};
const nobody = {id: 'g2', title: 'Nobody', data: {}};
const layout = [
  {title: 'sharedBoards', data: ['i1'], groups: []},
  {title: 'teamWS', data: [{id: 'w1'}, {id: 'w2'}, 'w3'], groups: [all, clients, nobody]},
  {title: 'starred', data: ['w1'], groups: []},
];

test("rooms and the organisation's workspace are removed from the sections", () => {
  const room = {id: 'i1', type: 'discussion'};
  const own = {id: 'account', type: 'workspace'};
  const sections = [
    {title: 'starred', data: [room, own], groups: []},
    {title: 'teamWS', data: [own], groups: []},
  ];
  expect(withoutOthers(sections, own.id).map(({data}) => data)).toEqual([[own], []]);
});

test('a section lists each stored workspace once, if it matches the search', () => {
  const stored = new Map(
    [
      {id: 'account', name: 'Northwind', category: 'account'},
      {id: 'w1', name: 'Research &amp; Plans'},
      {id: 'w2', name: 'Sales'},
    ].map(record => [record.id, record]),
  );
  const data = ['account', 'w2', {id: 'w1', type: 'workspace'}, 'w2', 'not stored', {id: 'w1'}];
  const list = (title: string, search: string, show = true) =>
    listedIn({title, data, show}, stored, search)
      .map(({id}) => id)
      .join(' ');
  expect(list('teamWS', '')).toBe('w2 w1');
  expect(list('starred', 'N')).toBe('account w1');
  expect(list('teamWS', 'h & p')).toBe('w1');
  expect(list('teamWS', '', false)).toBe('');
});

test('a group filters its section, and "all" resets all sections', () => {
  const sections = listSections(layout).map(section => ({...section, show: section.title !== 'starred'}));
  expect(sections.map(({title}) => title)).toEqual(['starred', 'teamWS', 'sharedBoards']);

  const empty = narrowTo(nobody, 'teamWS', sections, layout);
  expect(empty[1]).toMatchObject({data: [], selected: 'g2'});
  const narrowed = narrowTo(clients, 'teamWS', empty, layout);
  expect(narrowed[1]).toMatchObject({data: [{id: 'w2'}], selected: 'g1'});
  expect(narrowed[0].show).toBe(false);
  expect(narrowTo(all, 'teamWS', narrowed, layout)).toEqual(listSections(layout));
});
