export const InputUrlScreen = () => null;
