/** The dates of the calendar library, which also hold its texts. */
declare module 'xdate' {
  const XDate: {locales: Record<string, {dayNamesShort: string[]}>};
  export default XDate;
}
