import { expect, test } from "vitest";
import type { ApprovalQueue } from "@/finance/approvals/approvalRecords";
import { freshDemo } from "../freshDemo";

const demo = freshDemo();

test.each([
  ["dispatcher@fleet.example.com", ["ADDITION", "PARTS"]],
  // What the customers of a service have to decide is no decision of its own.
  ["dispatcher@service.example.com", ["ACT"]],
])("%s decides on %s", async (email, kinds) => {
  const { items }: ApprovalQueue = (await (await demo.signIn(email))("/approvals")).content;
  expect([...new Set(items.map(({ kind }) => kind))].sort()).toEqual(kinds);
});
