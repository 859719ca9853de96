import type {Ability, PermissionAnswers} from './permissions';

export type {Ability, PermissionAnswer, PermissionAnswers} from './permissions';

/** Grants everything, because the browser itself asks the user when a feature is used. */
export const requestPermissions = async <A extends Ability>(...abilities: A[]) =>
  Object.fromEntries(abilities.map(ability => [ability, 'granted'])) as PermissionAnswers<A>;
