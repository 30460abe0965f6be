import { maxByValue } from "../../simulation/basics/maxByValue";

/** Each received piece takes about this much memory, even if it is shorter. */
const minPieceBytes = 500;

/** Data that takes memory while it is being received, such as the body of a request. */
export interface IncomingData {
  /** See `networkOf`. */
  network: string;
  bytes: number;
  /** Gives up the data, to make room for others. */
  drop(): void;
}

/**
 * Limits the memory for long data from clients. Only received bytes count, so that a client cannot keep
 * others out by announcing much.
 */
export class SharedMemory {
  /** The data that is longer than `shortBytes`, the oldest first. */
  private readonly long = new Set<IncomingData>();
  private longBytes = 0;

  constructor(
    private readonly maxBytes: number,
    /** Data up to this length does not count, and is never dropped. */
    private readonly shortBytes: number,
  ) {}

  /** Call this for each received piece. */
  grow(data: IncomingData, pieceBytes: number): void {
    const bytes = Math.max(pieceBytes, minPieceBytes);
    data.bytes += bytes;
    if (data.bytes <= this.shortBytes) return;
    this.longBytes += this.long.has(data) ? bytes : data.bytes;
    this.long.add(data);
    if (this.longBytes > this.maxBytes) this.makeRoom();
  }

  /** Call this when the memory is free again. */
  free(data: IncomingData): void {
    if (this.long.delete(data)) this.longBytes -= data.bytes;
  }

  /**
   * Drops data of the network that uses the most memory: the oldest, since data that never ends would
   * otherwise keep out all that comes later. But none that is much shorter than the rest, since that is
   * how data over slow lines looks beside that of a fast neighbour.
   */
  private makeRoom(): void {
    const used = new Map<string, number>();
    for (const { network, bytes } of this.long) {
      used.set(network, (used.get(network) ?? 0) + bytes);
    }
    const busiest = maxByValue(used);
    const all = [...this.long].filter(({ network }) => network === busiest);
    const averageBytes = all.reduce((sum, { bytes }) => sum + bytes, 0) / all.length;
    const oldest = all.find(({ bytes }) => bytes >= averageBytes / 2);
    if (!oldest) return;
    this.free(oldest);
    oldest.drop();
  }
}
