// What every unit test needs in place of a phone.

// Sheets slide by native animation and measure themselves: in tests they simply show what they hold while open.
jest.mock('@/components/Sheet', () => ({
  Sheet: ({visible, children}: {visible: boolean; children?: unknown}) => (visible ? children : null),
}));
