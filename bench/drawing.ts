import {render} from '@testing-library/react-native/pure';
import {createElement, type ReactElement} from 'react';
import {Provider} from 'react-redux';
import {databaseManager, tableNames, type Boards} from '@/database';
import {liveLink} from '@/lib/liveLink';
import {BEGINNING} from '@/lib/stretches';
import {store} from '@/store/store';

const RUNS = 15;

const median = (times: number[]) => [...times].sort((a, b) => a - b)[Math.floor(times.length / 2)];

export async function timed(work: () => Promise<unknown>) {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

/** React draws when it wants to. */
export const drawFreely = () => Object.assign(globalThis, {IS_REACT_ACT_ENVIRONMENT: false});

/** Draws until this text is there. */
export async function draw(element: ReactElement, text: string) {
  const screen = render(createElement(Provider, {store, children: element}));
  const shows = async (wanted: string) => {
    const patience = performance.now() + 5000;
    while (!screen.queryByText(wanted)) {
      if (performance.now() > patience) throw new Error(`"${wanted}" doesn't show.`);
      await new Promise(resolve => setTimeout(resolve));
    }
  };
  await shows(text);
  return {shows, close: screen.unmount};
}

interface Measured {
  /** The database that holds the items, and how many there are. */
  name: string;
  count: number;
  textOf: (at: number) => string;
  /** Draws the list until the text is there. */
  open: (text: string) => ReturnType<typeof draw>;
  /** Stores one more item. */
  receive: (at: number) => Promise<unknown>;
}

/** How long it takes until a list shows its newest item, and one that arrives. The list stays open. */
export async function measureList({name, count, textOf, open, receive}: Measured) {
  const newest = textOf(count - 1);
  const openings: number[] = [];
  for (let turn = 0; turn < RUNS; turn++) {
    databaseManager.setActiveDB(name); // a new start: nothing of the stored is in memory
    await databaseManager.active.get(tableNames.Boards).query().fetchCount();
    openings.push(await timed(async () => (await open(newest)).close()));
  }
  const list = await open(newest);
  const arrivals: number[] = [];
  for (let at = count; at < count + RUNS; at++) {
    const shown = async () => {
      await receive(at);
      await list.shows(textOf(at));
    };
    arrivals.push(await timed(shown));
  }
  return {...list, opening: median(openings), arrival: median(arrivals), last: count + RUNS - 1};
}

/** As after reading a board from end to end, with the live link up: nothing is missing, nor will be. */
export async function keepWhole(boardId: string, newest: number) {
  const board = await databaseManager.active.get<Boards>(tableNames.Boards).find(boardId);
  await databaseManager.active.write(() =>
    board.update(record => void (record.stretches = JSON.stringify([[BEGINNING, newest]]))),
  );
  liveLink.opened();
  liveLink.follow(boardId, newest);
}
