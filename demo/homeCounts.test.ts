/*
 * Holds the figures of the home and the dashboards against the lists they sum up, for each sample
 * user except operators, engineers and those who must change their password first. Both sides are
 * read from the same fresh server, so a difference means that two ways of counting have drifted
 * apart.
 */
import { expect, test } from "vitest";
import type { RequestListItem } from "@/model/requests/requestList";
import { unseenRequests } from "@/shell/home/homeRows";
import { freshDemo, type UserCalls } from "./freshDemo";
import { people } from "./subsystems/users";

const demo = freshDemo();

const readers = people().filter(
  ({ role, mustChangePassword }) => !mustChangePassword && role !== "OPERATOR" && role !== "ENGINEER",
);

test.each(readers)("what the home of $email counts is as long on the boards", async ({ email }) => {
  const call = await demo.signIn(email);
  const listed = async (query: string) => (await call(`/requests?pageSize=100&${query}`)).content;
  const { items, total }: { items: RequestListItem[]; total: number } = await listed("status=ASSIGNED");
  // The server's count for unseen=1 has to match what the app's own unseenRequests picks from the
  // assigned requests.
  const { total: unseen } = await listed("unseen=1");
  // Of more than a hundred requests the home counts the first.
  if (total <= 100) expect(unseenRequests(items)).toHaveLength(unseen);
  await compareFigures(call);
  if (email.includes("@fleet")) await compareFleet(call);
});

async function compareFigures(call: UserCalls): Promise<void> {
  // The last 30 days, as 30 times the 86,400,000 ms of a day.
  const month = `dateFrom=${new Date(Date.now() - 30 * 86_400_000).toISOString()}&dateTo=${new Date().toISOString()}`;
  const { content: metrics, code } = await call(`/dashboard/metrics?${month}`);
  // A role without access to the metrics has nothing to compare; another error fails the test at
  // the totals below.
  if (code === "FORBIDDEN") return;
  const underWay = "status=IN_PROGRESS&status=ON_OBJECT&status=COMPLETED_BY_ENGINEER";
  // Only the total is read, so the page size does not matter.
  const { total } = (await call(`/requests?${underWay}`)).content;
  expect(metrics.totals.active).toBe(total);
  const { content: parts } = await call(`/dashboard/parts?${month}`);
  const { content: suppliers } = await call(`/dashboard/parts/suppliers?${month}`);
  const chosen = suppliers.reduce((sum: number, supplier: { chosen: number }) => sum + supplier.chosen, 0);
  expect(parts.ordered).toBe(chosen);
}

async function compareFleet(call: UserCalls): Promise<void> {
  const { content: fleet } = await call("/fleet/overview");
  const { items: decisions } = (await call("/approvals")).content;
  // The approvals can hold other kinds of decision, and the fleet overview's figure covers
  // estimates alone.
  const estimates = decisions.filter(({ kind }: { kind: string }) => kind === "ESTIMATE");
  expect(estimates).toHaveLength(fleet.estimatesPending);
  for (const { kind, requestId, deadlineAt } of fleet.attention) {
    if (kind !== "REPAIR_OVERDUE") continue;
    expect((await call(`/requests/${requestId}`)).content.plannedAt).toBe(deadlineAt);
  }
  // A stopped machine may have no downtime, and it then does not count as down.
  expect(fleet.stopped.filter(({ downtime }: { downtime: unknown }) => downtime)).toHaveLength(fleet.down);
}
