/*
 * Runs two real servers on the local machine, one redirecting to the other, and checks that
 * `fetchWithTimeout` fails as offline before the second one hears anything.
 */
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { expect, test } from "vitest";
import { OfflineError } from "./errors";
import { fetchWithTimeout } from "./http";

test("a redirect carries no password to another host", async () => {
  const heard: string[] = [];
  const other = createServer((call, answer) => {
    heard.push(call.url ?? "");
    answer.end("{}");
  });
  const addressOf = async (server: typeof other) => {
    // Port 0 lets the system choose a free one, so the address is known only after listening has
    // begun.
    await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
    return `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  };
  const elsewhere = await addressOf(other);
  // A 307 keeps method and body, so following it would hand the whole POST on.
  const gateway = createServer((_, answer) => answer.writeHead(307, { Location: elsewhere }).end());
  const request = { method: "POST", body: "{}" };
  await expect(fetchWithTimeout(await addressOf(gateway), request, 5000)).rejects.toThrow(OfflineError);
  expect(heard).toEqual([]);
  for (const server of [gateway, other]) server.close();
});
