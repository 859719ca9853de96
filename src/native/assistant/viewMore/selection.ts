import {useState} from 'react';
import {nothing} from '@/lib/empty';
import type {Fields} from '@/lib/fromOthers';

const MOST = 3;

/** What tells an item from the others, in whichever tab it stands. */
const identityOf = ({value, title}: Fields) => value ?? title;

export interface Selection {
  getSelectedSlots: () => Fields[];
  setSeletedSlot: (item: Fields, isChecked: boolean) => void;
}

export const isSelected = ({getSelectedSlots}: Selection, item: Fields) =>
  getSelectedSlots().some(one => identityOf(one) === identityOf(item));

/** Up to three items, in the order in which they were ticked. */
export function useSelection(onFull: () => void = nothing): Selection {
  const [selected, setSelected] = useState<Fields[]>([]);
  return {
    getSelectedSlots: () => selected,
    setSeletedSlot(item, isChecked) {
      if (!isChecked) setSelected(selected.filter(one => identityOf(one) !== identityOf(item)));
      else if (selected.length < MOST) setSelected([...selected, {...item, isChecked}]);
      else onFull();
    },
  };
}
