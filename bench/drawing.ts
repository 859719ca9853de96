import {render} from '@testing-library/react-native/pure';
import {createElement, type ReactElement} from 'react';
import {Provider} from 'react-redux';
import {store} from '@/store/store';

/** For lists that are drawn in a measurement. */

export const median = (times: number[]) => [...times].sort((a, b) => a - b)[Math.floor(times.length / 2)];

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
