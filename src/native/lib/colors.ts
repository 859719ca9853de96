export const colors = {
  zolvaGray: '#5F6368',
  zolvaAlertNegative: '#DD3646',
  zolvaAlertPositive: '#0D6EFD',
  greyLight: '#F8F9FA',
  blueLight: '#E7F1FF',
  blue: '#0D6EFD',
  color_202124: '#202124',
  color_DD3646: '#DD3646',
  grey: '#EFF0F1',
} as const;
