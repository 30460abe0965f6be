/** For each ms that the server works for a member, the member moves back by so many ms. */
const delayPerMs = 3;
/** Past work makes no member wait longer than this. */
const maxDelayMs = 10_000;

/** A member of a fair queue: an IP address, or one of its clients. */
export class Member {
  /** Members with an earlier time are served first. */
  dueAt = 0;

  countWork(ms: number): void {
    this.dueAt = Math.min(this.dueAt + delayPerMs * ms, performance.now() + maxDelayMs);
  }
}

/** Serves its members in the order in which they came. Members that take much time move back. */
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

  /** Takes out the next member. */
  take(): Waiting | undefined {
    return this.members.shift();
  }
}
