/** A member of a fair queue, such as an IP address or one of its connections. */
export class Member {
  /** How much the member has used, such as ms of the server's time. Only comparable in one queue. */
  used = 0;
}

/** Serves the member first that has used the least. */
export class FairQueue<Waiting extends Member> {
  /** The highest `used` of all members that were served so far. */
  level = 0;
  private readonly members: Waiting[] = [];

  constructor(
    /**
     * How far the `used` of a waiting member can be above `level`. So after a lot of work, a member
     * waits only until the others have used this much more.
     */
    private readonly maxLead: number,
  ) {}

  get length(): number {
    return this.members.length;
  }

  add(member: Waiting): void {
    // Members cannot save anything up while they have no work.
    const used = Math.max(member.used, this.level);
    member.used = Math.min(used, this.level + this.maxLead);
    let start = 0;
    let end = this.members.length;
    while (start < end) {
      const middle = (start + end) >> 1;
      if (this.members[middle].used <= member.used) start = middle + 1;
      else end = middle;
    }
    this.members.splice(start, 0, member);
  }

  /** Removes the next member that can be served, and returns it. */
  take(canBeServed: (member: Waiting) => boolean = () => true): Waiting | undefined {
    const index = this.members.findIndex(canBeServed);
    if (index < 0) return undefined;
    const [member] = this.members.splice(index, 1);
    this.level = Math.max(this.level, member.used);
    return member;
  }
}
