import {useState} from 'react';
import type {Fields} from '@/lib/fromOthers';
import {showToast} from '@/lib/toast';

const MOST = 3;

/** Returns the value that identifies an item, because several tabs can contain the same item. */
const identityOf = ({value, title}: Fields) => value ?? title;

export interface Selection {
  getSelectedSlots: () => Fields[];
  setSeletedSlot: (item: Fields, isChecked: boolean) => void;
}

export const isSelected = ({getSelectedSlots}: Selection, item: Fields) =>
  getSelectedSlots().some(one => identityOf(one) === identityOf(item));

/**
 * Keeps up to three selected items, in the order in which the user ticked them. The toast `whenFull` explains
 * why no more can be ticked.
 */
export function useSelection(whenFull: string): Selection {
  const [selected, setSelected] = useState<Fields[]>([]);
  return {
    getSelectedSlots: () => selected,
    setSeletedSlot(item, isChecked) {
      if (!isChecked) setSelected(selected.filter(one => identityOf(one) !== identityOf(item)));
      else if (selected.length < MOST) setSelected([...selected, {...item, isChecked}]);
      else showToast(whenFull);
    },
  };
}
