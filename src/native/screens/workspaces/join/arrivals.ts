interface Scroll {
  contentOffset: {y: number};
  contentSize: {height: number};
  layoutMeasurement: {height: number};
}

const NEAR = 0.1;

/** Tells each arrival of a scroll at the end of a list once: it takes a way back up before there is another. */
export function arrivals() {
  let isThere = false;
  let lastOffset = 0;
  return ({contentOffset: {y}, contentSize, layoutMeasurement: {height}}: Scroll): boolean => {
    const end = contentSize.height - height * (1 + NEAR);
    // Once the list has grown, its end is elsewhere.
    const wasThere = isThere && lastOffset >= end;
    const isMovingDown = y > lastOffset;
    lastOffset = y;
    isThere = y >= end;
    return isThere && !wasThere && isMovingDown;
  };
}
