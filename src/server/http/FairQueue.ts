/** After 1 ms of work for a member, the member's next work is due so many ms later. */
const delayPerMs = 3;
/** The longest delay because of past work. */
const maxDelayMs = 10_000;

/** A member of a fair queue: an IP address, or one of its clients. */
export class Member {
  /** Members with an earlier time are served first. */
  dueAt = 0;

  countWork(ms: number): void {
    this.dueAt = Math.min(this.dueAt + delayPerMs * ms, performance.now() + maxDelayMs);
  }
}

/** Members are served in the order of their arrival, but later if they have used much time. */
export class FairQueue<Waiting extends Member> {
  private readonly members: Waiting[] = [];

  get length(): number {
    return this.members.length;
  }

  add(member: Waiting): void {
    member.dueAt = Math.max(member.dueAt, performance.now());
    let place = this.members.length;
    while (place > 0 && this.members[place - 1].dueAt > member.dueAt) place--;
    this.members.splice(place, 0, member);
  }

  /** Removes the next member and returns it. */
  take(): Waiting | undefined {
    return this.members.shift();
  }
}
