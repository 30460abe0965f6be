/**
 * Powers, exponentials and angles for the simulation.
 *
 * The results of `Math.pow`, `Math.exp` and `Math.atan2` differ between browsers in their last
 * bits, and one bit is enough to give two players different matches. The functions here use only
 * operations that IEEE 754 rounds in the same way everywhere. Their errors are at most one unit
 * in the last place (`atan2`: two).
 */

// ln 2 is LN2_HEAD + LN2_TAIL. LN2_HEAD has so few digits that its small multiples are exact.
const LN2_HEAD = 0.6931471804855391;
const LN2_TAIL = 7.440617110012397e-11;

const THIRD = 1 / 3;
const THIRD_TAIL = 1.850371707708594e-17;

const TAN_EIGHTH_OF_PI = Math.SQRT2 - 1;

const TWO_TO_54 = 18014398509481984;

const SMALLEST_NORMAL = 2.2250738585072014e-308;

const MIN_POWER = -1023;
/** All powers of two from 2^-1023 to 2^1023, since a lookup is faster than a calculation. */
const powersOfTwo = new Float64Array(2047);
for (let i = 0, power = SMALLEST_NORMAL / 2; i < powersOfTwo.length; i++, power *= 2) {
  powersOfTwo[i] = power;
}

const bits = new DataView(new ArrayBuffer(8));

export function exp(x: number): number {
  return expOfSum(x, 0);
}

export function pow(base: number, exponent: number): number {
  if (exponent === 0) return 1;
  if (exponent === 1) return base;
  if (exponent === 2) return base * base;
  if (exponent === 0.5) return Math.sqrt(base);
  if (Number.isNaN(base)) return base;
  if (base === 0 || base === Number.POSITIVE_INFINITY) {
    return (base === 0) === exponent > 0 ? 0 : Number.POSITIVE_INFINITY;
  }
  if (base < 0) {
    if (!Number.isInteger(exponent)) return Number.NaN;
    return exponent % 2 === 0 ? pow(-base, exponent) : -pow(-base, exponent);
  }

  // base = 2^k × m with m near 1. A base too small for a full mantissa is first scaled up.
  const isTiny = base < SMALLEST_NORMAL;
  const scaled = isTiny ? base * TWO_TO_54 : base;
  bits.setFloat64(0, scaled);
  let k = (bits.getInt32(0) >> 20) - 1023;
  let m = scaled * powerOfTwo(-k);
  if (isTiny) k -= 54;
  if (m > Math.SQRT2) {
    m /= 2;
    k++;
  }

  // ln m = 2s (1 + s²/3 + s⁴/5 + ...) with s = (m - 1) / (m + 1). The exponent multiplies any
  // error in the logarithm. So the rounding error of each leading term is kept as its tail.
  const above = m - 1;
  const sum = m + 1;
  const sumTail = above - (sum - 2);
  const s = above / sum;
  const product = s * sum;
  const sTail = (above - product - roundingError(s, sum, product) - s * sumTail) / sum;

  const z = s * s;
  const zTail = roundingError(s, s, z) + 2 * s * sTail;
  const series = z * z * logSeries(z);
  const w = z * THIRD;
  const wTail = roundingError(z, THIRD, w) + z * THIRD_TAIL + zTail * THIRD + series;

  const first = 2 * s;
  const second = first * w;
  const secondTail = roundingError(first, w, second) + first * wTail + 2 * sTail * w;

  const whole = k * LN2_HEAD;
  const partial = whole + first;
  const log = partial + second;
  const logTail =
    first -
    (partial - whole) +
    (second - (log - partial)) +
    (k * LN2_TAIL + 2 * sTail + secondTail);

  const power = exponent * log;
  if (Math.abs(power) > 1000) return expOfSum(power, 0);
  return expOfSum(power, roundingError(exponent, log, power) + exponent * logTail);
}

/** The angle of the point (x, y), from -π to π. */
export function atan2(y: number, x: number): number {
  const width = Math.abs(x);
  const height = Math.abs(y);
  const short = Math.min(width, height);
  const long = Math.max(width, height);
  if (long === 0) return 0;

  let angle =
    short > TAN_EIGHTH_OF_PI * long
      ? Math.PI / 4 + atanNearZero((short - long) / (short + long))
      : atanNearZero(short / long);
  if (height > width) angle = Math.PI / 2 - angle;
  if (x < 0) angle = Math.PI - angle;
  return y < 0 ? -angle : angle;
}

/** e^(x + tail), where `tail` is the rounding error of x. */
function expOfSum(x: number, tail: number): number {
  if (x > 710) return Number.POSITIVE_INFINITY;
  if (x < -746) return 0;
  const n = Math.round(x / Math.LN2);
  const head = x - n * LN2_HEAD;
  const rest = tail - n * LN2_TAIL;
  const r = head + rest;
  const rTail = head - r + rest;
  const leading = 1 + r;
  const value = leading + (1 - leading + r + (r * r * expSeries(r) + rTail));
  // 2^n is split into two factors, because it can be too large or too small for a number.
  const half = n >> 1;
  return value * powerOfTwo(half) * powerOfTwo(n - half);
}

function powerOfTwo(n: number): number {
  return powersOfTwo[n - MIN_POWER];
}

/** 1/2! + r/3! + r²/4! + ... for |r| up to ln 2 / 2. */
function expSeries(r: number): number {
  let sum = 1 / 87178291200;
  sum = 1 / 6227020800 + r * sum;
  sum = 1 / 479001600 + r * sum;
  sum = 1 / 39916800 + r * sum;
  sum = 1 / 3628800 + r * sum;
  sum = 1 / 362880 + r * sum;
  sum = 1 / 40320 + r * sum;
  sum = 1 / 5040 + r * sum;
  sum = 1 / 720 + r * sum;
  sum = 1 / 120 + r * sum;
  sum = 1 / 24 + r * sum;
  sum = 1 / 6 + r * sum;
  return 1 / 2 + r * sum;
}

/** 1/5 + z/7 + z²/9 + ... for z up to 0.03. */
function logSeries(z: number): number {
  let sum = 1 / 25;
  sum = 1 / 23 + z * sum;
  sum = 1 / 21 + z * sum;
  sum = 1 / 19 + z * sum;
  sum = 1 / 17 + z * sum;
  sum = 1 / 15 + z * sum;
  sum = 1 / 13 + z * sum;
  sum = 1 / 11 + z * sum;
  sum = 1 / 9 + z * sum;
  sum = 1 / 7 + z * sum;
  return 1 / 5 + z * sum;
}

/** atan(t) for |t| up to √2 - 1. The Taylor series converges slowly: these factors are fitted. */
function atanNearZero(t: number): number {
  const z = t * t;
  let sum = -0.01917688711906226;
  sum = 0.03923165829558719 + z * sum;
  sum = -0.0508544973794026 + z * sum;
  sum = 0.0585814891280221 + z * sum;
  sum = -0.06664511447381948 + z * sum;
  sum = 0.07692183190826087 + z * sum;
  sum = -0.09090904578123903 + z * sum;
  sum = 0.11111111015256361 + z * sum;
  sum = -0.14285714284666542 + z * sum;
  sum = 0.1999999999999552 + z * sum;
  sum = -0.3333333333333333 + z * sum;
  return t + t * z * sum;
}

/** The exact a × b minus `product`, which is a × b rounded. */
function roundingError(a: number, b: number, product: number): number {
  const aHead = upperHalf(a);
  const bHead = upperHalf(b);
  const aTail = a - aHead;
  const bTail = b - bHead;
  return aTail * bTail - (product - aHead * bHead - aTail * bHead - aHead * bTail);
}

function upperHalf(a: number): number {
  const scaled = a * 134217729; // 2^27 + 1
  return scaled - (scaled - a);
}
