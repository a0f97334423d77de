import * as subsystems from "./subsystems";

/** A change that the server has made, in the order in which it made them. */
export interface LogEntry {
  /** The user's e-mail. */
  who: string;
  /** Method and path: "POST /requests/…/accept". */
  what: string;
  at: string;
}

type Subsystems = typeof subsystems;

/** Everything that the server remembers: the data of each subsystem under its name. */
export type World = { readonly [S in keyof Subsystems]: ReturnType<Subsystems[S]["data"]> } & {
  readonly log: LogEntry[];
  /** The first answers to calls that may arrive twice, by user and key. */
  readonly answers: Map<string, Response>;
};

export function newWorld(): World {
  const world = { log: [], answers: new Map() };
  for (const [name, { data }] of Object.entries(subsystems)) {
    // Made when first asked for, so that a sample can build on those of other subsystems.
    let made: object | undefined;
    const get = () => {
      made ??= data(world as unknown as World);
      return made;
    };
    Object.defineProperty(world, name, { get, enumerable: true });
  }
  return world as unknown as World;
}
