import { randomUUID } from "node:crypto";
import { sampleRequests } from "./requestRecords";
import { OTHER_DEVICES, type Person, people } from "./sample/people";

/** One place where a user is signed in. */
export interface SignIn {
  id: string;
  userId: string;
  device: string;
  startedAt: string;
  lastSeenAt: string;
  /** Good for one refresh, which replaces it. */
  refreshToken: string;
}

/** A change that the server has made, in the order in which it made them. */
export interface LogEntry {
  /** The user's e-mail. */
  who: string;
  /** Method and path: "POST /requests/…/accept". */
  what: string;
  at: string;
}

const DAY = 24 * 60 * 60 * 1000;

/** Everything the server remembers. */
export function newWorld() {
  const users = people();
  return {
    users,
    signIns: users.flatMap(otherSignIns),
    accessTokens: new Map<string, { signInId: string; until: number }>(),
    challenges: new Map<string, { userId: string }>(),
    /** What a device was told to remember, and for whom. */
    deviceTokens: new Map<string, string>(),
    requests: sampleRequests(users),
    /** Uploaded photos by their ids. */
    files: new Map<string, File>(),
    customerLinks: new Map<string, string>(),
    /** The first answers to calls that may arrive twice, by user and key. */
    answers: new Map<string, Response>(),
    log: [] as LogEntry[],
  };
}
export type World = ReturnType<typeof newWorld>;

function otherSignIns({ id: userId, role, demo }: Person): SignIn[] {
  const devices = demo ? [] : (OTHER_DEVICES[role] ?? []);
  return devices.map((device, index) => ({
    id: randomUUID(),
    userId,
    device,
    startedAt: new Date(Date.now() - (index + 2) * 9 * DAY).toISOString(),
    lastSeenAt: new Date(Date.now() - (index + 1) * DAY).toISOString(),
    refreshToken: randomUUID(),
  }));
}
