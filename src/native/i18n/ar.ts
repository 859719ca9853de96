export const ar = {
  title: 'مرحبا ومرحبا ، التطبيق عينة Zolva جاهز للاستخدام',
};
