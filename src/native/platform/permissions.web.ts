import type {Ability, PermissionAnswers} from './permissions';

export type {Ability, PermissionAnswer, PermissionAnswers} from './permissions';

/** The browser asks by itself, at the moment an ability is used. */
export const requestPermissions = async <A extends Ability>(...abilities: A[]) =>
  Object.fromEntries(abilities.map(ability => [ability, 'granted'])) as PermissionAnswers<A>;
