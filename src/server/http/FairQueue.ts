/** For each ms that the server works for a member, the member moves back by so many ms. */
const delayPerMs = 3;
/** Past work makes no member wait longer than this. */
const mostDelayMs = 10_000;

/** Members wait in the order in which they came. A member that takes much time moves back. */
export class FairQueue<Member extends { comesAt: number }> {
  private readonly members: Member[] = [];

  get length(): number {
    return this.members.length;
  }

  get first(): Member {
    return this.members[0];
  }

  add(member: Member): void {
    member.comesAt = Math.max(member.comesAt, performance.now());
    let place = this.members.length;
    while (place > 0 && this.members[place - 1].comesAt > member.comesAt) place--;
    this.members.splice(place, 0, member);
  }

  /** To be called after the server has worked for a member, with the time that the work took. */
  moveOn(member: Member, ms: number, wantsMore: boolean): void {
    // The member may not be the first any more.
    this.members.splice(this.members.indexOf(member), 1);
    const latest = performance.now() + mostDelayMs;
    member.comesAt = Math.min(member.comesAt + delayPerMs * ms, latest);
    if (wantsMore) this.add(member);
  }
}
