/** The longest time that a member waits for the others after a lot of work. */
const maxLeadMs = 10;

/** A member of a fair queue: an IP address, or one of its connections. */
export class Member {
  /** The server's time that the member has used. Only comparable within one queue. */
  usedMs = 0;
}

/** Serves the member first that has used the least time. */
export class FairQueue<Waiting extends Member> {
  /** The time that the last served member had used. */
  level = 0;
  private readonly members: Waiting[] = [];

  get length(): number {
    return this.members.length;
  }

  add(member: Waiting): void {
    // Members cannot save up time while they have no work.
    const usedMs = Math.max(member.usedMs, this.level);
    member.usedMs = Math.min(usedMs, this.level + maxLeadMs);
    let start = 0;
    let end = this.members.length;
    while (start < end) {
      const middle = (start + end) >> 1;
      if (this.members[middle].usedMs <= member.usedMs) start = middle + 1;
      else end = middle;
    }
    this.members.splice(start, 0, member);
  }

  /** Removes the next member and returns it. */
  take(): Waiting | undefined {
    const member = this.members.shift();
    if (member) this.level = member.usedMs;
    return member;
  }
}
