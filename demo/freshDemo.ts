import { beforeEach, expect } from "vitest";
import type { z } from "zod";
import { createDemo } from "./demo";
import type { Fault } from "./faults";
import { LOGIN_CODE, PASSWORD } from "./subsystems/users";

export interface Call {
  method?: string;
  body?: unknown;
  headers?: Record<string, string>;
}

/** For tests: a demo server that begins anew before each of them, and the ways to call it. */
export function freshDemo() {
  let demo = createDemo();
  beforeEach(() => {
    demo = createDemo();
  });

  /** Gives the status and the answer, and the code of an error. */
  async function send(path: string, { method, body, headers }: Call = {}) {
    const isForm = body instanceof FormData;
    const answer = await demo.fetch(
      new Request(`http://localhost:3001/api/v1${path}`, {
        method: method ?? (body === undefined ? "GET" : "POST"),
        headers: { ...headers, ...(body !== undefined && !isForm && { "Content-Type": "application/json" }) },
        body: isForm ? body : JSON.stringify(body),
      }),
    );
    const text = await answer.text();
    const content = text && JSON.parse(text);
    return { status: answer.status, content, code: content?.error?.code as string | undefined };
  }

  function as({ accessToken, refreshToken }: { accessToken: string; refreshToken: string }) {
    const Authorization = `Bearer ${accessToken}`;
    const call = (path: string, { headers, ...more }: Call = {}) =>
      send(path, { ...more, headers: { Authorization, ...headers } });
    return Object.assign(call, { refreshToken });
  }

  return {
    send,
    as,
    /** Gives the calls of one signed-in user. */
    signIn: async (email: string, password = PASSWORD) => {
      const { content } = await send("/auth/login", { body: { email, password } });
      const confirmation = { challengeId: content.challenge.id, code: LOGIN_CODE };
      return as((await send("/auth/login/verify", { body: confirmation })).content);
    },
    fault: (fault: Fault) => demo.fault(fault),
    expireTokens: () => demo.expireTokens(),
    log: () => demo.log(),
  };
}

export type UserCalls = Awaited<ReturnType<ReturnType<typeof freshDemo>["signIn"]>>;

/** The value as its record format gives it; a field that does not fit fails the test. */
export function fits<S extends z.ZodType>(schema: S, value: unknown): z.output<S> {
  const { error, data } = schema.safeParse(value);
  expect(error?.issues).toBeUndefined();
  return data as z.output<S>;
}
