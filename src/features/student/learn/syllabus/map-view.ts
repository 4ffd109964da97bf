/** Position and zoom of the map. It is scaled from its upper left corner and then moved by x and y. */
export interface MapTransform {
  x: number;
  y: number;
  scale: number;
}

interface Size {
  width: number;
  height: number;
}

export const AS_DRAWN: MapTransform = { x: 0, y: 0, scale: 1 };
const MIN_SCALE = 0.28;
const MAX_SCALE = 2.8;
const MARGIN = 20;

/** Returns the transform that shows the whole width, centred. The scale may be smaller than zooming allows. */
export function fitted(map: Size, window: Size): MapTransform {
  const scale = Math.min(1, (window.width - MARGIN) / map.width);
  return {
    scale,
    x: (window.width - map.width * scale) / 2,
    y: (window.height - map.height * scale) / 2,
  };
}

export function zoomed(
  { x, y, scale }: MapTransform,
  by: number,
  anchor: { x: number; y: number },
): MapTransform {
  const next = Math.min(MAX_SCALE, Math.max(MIN_SCALE, scale + by));
  const growth = (next - scale) / scale;
  return { scale: next, x: x - anchor.x * growth, y: y - anchor.y * growth };
}
