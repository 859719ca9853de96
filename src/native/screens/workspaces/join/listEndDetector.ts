interface Scroll {
  contentOffset: {y: number};
  contentSize: {height: number};
  layoutMeasurement: {height: number};
}

const NEAR = 0.1;

/**
 * Returns a function that detects when the user scrolls to the end of a list. It returns true once. Then the
 * user has to scroll up first, or the list has to grow.
 */
export function listEndDetector() {
  let isThere = false;
  let lastOffset = 0;
  return ({contentOffset: {y}, contentSize, layoutMeasurement: {height}}: Scroll): boolean => {
    const end = contentSize.height - height * (1 + NEAR);
    // If the list has grown, the user is no longer at its end.
    const wasThere = isThere && lastOffset >= end;
    const isMovingDown = y > lastOffset;
    lastOffset = y;
    isThere = y >= end;
    return isThere && !wasThere && isMovingDown;
  };
}
