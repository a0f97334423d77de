/*
 * Pins down which entries homeEntries gives and in what order, comparing the whole list for a
 * dispatcher, a demo company's engineer and a demo visitor.
 */
import { expect, test } from "vitest";
import type { SessionUser } from "@/model/account/sessionUser";
import { homeEntries } from "./homeEntries";

const user = { role: "DISPATCHER", companyMode: "SERVICE_CENTER" } as SessionUser;

// The last viewer has both demo flags, yet only demoNote is expected: it replaces demoCompanyNote.
test.each([
  [user, ["refused", "outbox", "welcome", "figures", "unseen"]],
  [
    { ...user, role: "ENGINEER", companyIsDemo: true },
    ["demoCompanyNote", "refused", "outbox", "welcome", "figures"],
  ],
  [
    { ...user, role: "ENGINEER", demo: true, companyIsDemo: true },
    ["demoNote", "refused", "outbox", "welcome", "figures"],
  ],
] as [SessionUser, string[]][])("%o starts from %j", (viewer, expected) => {
  expect(homeEntries(viewer).map((entry) => ("block" in entry ? entry.block : entry.title))).toEqual(
    expected,
  );
});
