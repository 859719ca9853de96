/** The date library of the calendar. It also contains the names of the days. */
declare module 'xdate' {
  const XDate: {locales: Record<string, {dayNamesShort: string[]}>};
  export default XDate;
}
