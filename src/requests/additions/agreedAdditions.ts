import { formatRub } from "@/model/money/roubles";
import type { RequestDetail } from "@/model/requests/requestDetail";
import type { Line } from "@/ui/Lines";

type Seen = Pick<RequestDetail, "source" | "additions">;

/** What the customer has agreed to, unless another request has taken it over. */
export const approvedAdditions = ({ additions }: Pick<Seen, "additions">) =>
  additions.filter(({ status, movedTo }) => status === "APPROVED" && !movedTo);

/** They were signed for at the machine before anybody had priced them. */
export const unpricedAdditions = (request: Pick<Seen, "additions">) =>
  approvedAdditions(request).filter(({ priced }) => !priced);

/** What the act may still lack: only a price from the exchange takes the approved additions in by itself. */
const agreed = (request: Seen) => (request.source?.price == null ? approvedAdditions(request) : []);

/** For whoever prices and accepts the works. They are not added to any sum: the report may hold them already. */
export const agreedAdditions = (request: Seen): Line[] =>
  agreed(request).map(({ total, vat, reason }) => {
    const sum = total == null ? "" : `${formatRub(total)}${vat ? " с НДС" : ""} — `;
    return `Согласовано дополнительно: ${sum}${reason}`;
  });

/** For whoever reports on the works: what they are, not what they cost. */
export const additionsToReport = (request: Seen): Line[] =>
  agreed(request).flatMap(({ reason, lines }) => [
    `Согласовано дополнительно: ${reason}`,
    { text: lines.map(({ name }) => name).join(", "), kind: "caption" },
  ]);
