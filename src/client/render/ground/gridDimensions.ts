const TARGET_CELLS = 10;
const MAX_COLUMNS = 50;
/** In tiles. A smaller remainder is only a rounding error. */
const MIN_REMAINDER = 0.001;

/** How the map is divided into squares. Lengths are in tiles. */
export interface GridDimensions {
  readonly cellSize: number;
  /** Includes the last row if it is only partly on the map. The same goes for `cols`. */
  readonly rows: number;
  readonly cols: number;
  readonly fullRows: number;
  readonly fullCols: number;
  /** Equal to `cellSize` if the last row is complete. The same goes for `lastColWidth`. */
  readonly lastRowHeight: number;
  readonly lastColWidth: number;
}

/** Divides the shorter side of the map into about ten cells. */
export function computeGridDimensions(width: number, height: number): GridDimensions {
  const wanted = Math.min(width, height) / TARGET_CELLS;
  let rows = Math.max(1, Math.round(height / wanted));
  let cols = Math.max(1, Math.round(width / wanted));
  if (cols > MAX_COLUMNS) {
    rows = Math.max(2, Math.min(rows, Math.floor((MAX_COLUMNS * height) / width)));
    cols = MAX_COLUMNS;
  }
  const cellSize = Math.min(width / cols, height / rows);
  const across = divide(width, cellSize);
  const down = divide(height, cellSize);
  return {
    cellSize,
    rows: down.count,
    cols: across.count,
    fullRows: down.full,
    fullCols: across.full,
    lastRowHeight: down.last,
    lastColWidth: across.last,
  };
}

function divide(length: number, cellSize: number) {
  const full = Math.max(1, Math.floor(length / cellSize));
  const rest = length - full * cellSize;
  return rest > MIN_REMAINDER
    ? { full, count: full + 1, last: rest }
    : { full, count: full, last: cellSize };
}

/** A to Z, then AA, AB and so on. */
export function rowLabel(row: number): string {
  let label = "";
  for (let n = row; n >= 0; n = Math.floor(n / 26) - 1) {
    label = String.fromCharCode(65 + (n % 26)) + label;
  }
  return label;
}
