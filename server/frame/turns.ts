/** Lets the work of one wait until the one before has ended, while others go on. */
export class Turns {
  private readonly last = new Map<string, Promise<unknown>>();

  take<R>(who: string, work: () => Promise<R>): Promise<R> {
    const turn = (this.last.get(who) ?? Promise.resolve()).then(work, work);
    this.last.set(who, turn);
    const leave = () => {
      if (this.last.get(who) === turn) this.last.delete(who);
    };
    turn.then(leave, leave);
    return turn;
  }
}

/** Two at a time, whoever they are of. */
export class Lanes {
  private readonly turns = new Turns();
  private lane = 0;

  take<R>(work: () => Promise<R>): Promise<R> {
    this.lane = 1 - this.lane;
    return this.turns.take(String(this.lane), work);
  }
}
