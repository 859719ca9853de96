/** One condition of a search filter. */
interface Rule {
  fieldName: string;
  fieldValue: any[];
  operator: 'contains' | 'range';
}
export interface Group {
  rules: (Rule | Group)[];
  condition: 'AND' | 'OR';
}

type Facts = Record<string, unknown>;

function follows(rule: Rule | Group, facts: Facts): boolean {
  if ('rules' in rule) {
    const follow = (inner: Rule | Group) => follows(inner, facts);
    return rule.condition === 'OR' ? rule.rules.some(follow) : rule.rules.every(follow);
  }
  const {fieldName, fieldValue, operator} = rule;
  const value = facts[fieldName];
  if (operator === 'range') {
    const {gte = -Infinity, lte = Infinity} = fieldValue[0] ?? {};
    return Number(value) >= gte && Number(value) <= lte;
  }
  // An empty list of types allows every type. Any other empty list, such as that of workspaces, allows
  // nothing.
  if (!fieldValue.length) return fieldName === 'type' || fieldName === 'subType';
  if (fieldName === 'title') {
    return fieldValue.some(text => String(value).toLowerCase().includes(String(text).toLowerCase()));
  }
  return [value].flat().some(one => fieldValue.includes(one));
}

export const fits = (groups: readonly Group[] | undefined, facts: Facts) =>
  (groups ?? []).every(group => follows(group, facts));
