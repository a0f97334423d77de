/*
 * Sets the permits that a request asks for and reads back how the engineers meet them. It also
 * shows that an outdated version is refused.
 */
import { expect, test } from "vitest";
import { freshDemo } from "../freshDemo";

const demo = freshDemo();

test("a permit asked for a request is checked with every engineer, on the planned day", async () => {
  const call = await demo.signIn("dispatcher@service.example.com");
  const [{ id }] = (await call("/requests?status=DRAFT")).content.items;
  const { updatedAt } = (await call(`/requests/${id}`)).content;
  // Both calls send the same body, so only the version can make their answers differ.
  const require = (version: string) =>
    call(`/requests/${id}/assign-requirements`, {
      method: "PUT",
      body: { permits: ["Работа на высоте"] },
      headers: { "If-Match": version },
    });
  const { content } = await require(updatedAt);
  // The first call has moved the request's version on, which makes the same header stale.
  expect((await require(updatedAt)).code).toBe("STALE_VERSION");
  expect((await call(`/requests/${id}`)).content.updatedAt).toBe(content.version);
  const statesOn = async (plannedAt: string) => {
    const suggestions = await call(`/requests/${id}/assign-suggestions?plannedAt=${plannedAt}`);
    return suggestions.content.map((one: { permitChecks: [{ state: string }] }) => one.permitChecks[0].state);
  };
  // The one whose permit has expired is ill, so he comes last.
  expect(await statesOn(new Date().toISOString())).toEqual(["VALID", "MISSING", "MISSING", "EXPIRED"]);
  // The sample's longest permit ends about a year from now, so by 2099 the first engineer's has
  // run out as well.
  expect((await statesOn("2099-01-01T00:00:00Z"))[0]).toBe("EXPIRED");
});
