/** Keeps the height of the offline banner for whoever has to make room for it. */
export class NetworkHeight {
  private static myInstance?: NetworkHeight;

  _height = 0;
  status = true;

  static getInstance(): NetworkHeight {
    return (NetworkHeight.myInstance ??= new NetworkHeight());
  }

  getNetworkHeight() {
    return this._height;
  }

  setNetworkHeight(height: number) {
    this._height = height;
  }
}
