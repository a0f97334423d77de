/*
 * Follows the parts of each request from the plan to the engineer and back. The held rows keep
 * running totals per request, part, warehouse and lot, while the warehouse balances tell what lies
 * on the shelf and how much of it is reserved; a movement has to change both alike. Planning
 * reserves, custody actions issue and return, the reconciliation frees what was not needed, and
 * takeUsed books the rest when works are closed. What may be done next is not stored, but derived
 * from the totals.
 */
import { randomUUID } from "node:crypto";
import { can } from "@/model/account/rights";
import { round2 } from "@/model/money/rounding";
import { isInTransit } from "@/model/parts/quoteCodes";
import {
  plannedPartsSchema,
  reserveForecastStockSchema,
  type StockCustody,
  type StockCustodyRow,
  type StockReconciliationRecord,
  stockCustodyInputSchema,
  stockCustodyQuerySchema,
  stockForecastQuerySchema,
} from "@/model/parts/requestStockBodies";
import type { ForecastItem } from "@/model/parts/stockForecast";
import { isOpenForPlanning } from "@/model/requests/requestCodes";
import { AppError } from "@/model/server/errors";
import { outstanding } from "@/parts/orderRules";
import { bodyOf, notFound, queryOf } from "../http";
import { sampleId } from "../sampleId";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { COMPANIES } from "./companies";
import { expectedOn } from "./quoteViews";
import { newPart, type RequestRecord } from "./requestRecords";
import { assertMay, assertVersion, canSee, changed, companyRequest, visibleRequest } from "./requestRules";
import { book, correct, knownPart, knownWarehouse } from "./stock";
import { quarantinedLot } from "./stockLots";
import type { Person } from "./users";

/** A part that a planned repair waits for. */
interface Need {
  id: string;
  requestId: string;
  partId: string;
  /**
   * What is still missing: it shrinks with each reservation from the queue, and the line is
   * dropped at zero.
   */
  quantity: number;
}

/**
 * Running totals and not present stock. A return raises requestedReturn and returned but leaves
 * issued and received as they were; reserved falls when a return is accepted, and issued falls
 * when an issue is corrected.
 */
type Figures = "reserved" | "issued" | "received" | "requestedReturn" | "returned";

/** Where the parts of one line are; what the user may do with them is worked out for each reader. */
interface Held
  extends Pick<StockCustodyRow, Figures | "partId" | "warehouseId" | "lotId" | "events" | "discrepancy"> {
  requestId: string;
  /**
   * Rows of a visit live beside those of the request itself. Planning, reconciliation and closing
   * pass them over.
   */
  visitId?: string;
  /** Of the reserved, what the reconciliation has given back without an issue. */
  released?: number;
}

/**
 * Relies on the hose and the starter request being in the other samples: their ids are read at
 * once, so the demo does not start without them.
 */
function sample({ requests, stock, visits }: World) {
  const hose = stock.catalog.find(({ article }) => article === "РВД-16-900")!;
  const waiting = requests.filter(({ company, status }) => company === "service" && status === "ASSIGNED");
  const starter = requests.find(({ title }) => title === "Заменить стартер мини-экскаватора")!;
  const nothing = { issued: 0, received: 0, requestedReturn: 0, returned: 0 };
  const filter = { partId: stock.catalog[0]!.id, lotId: null, events: [] };
  // The two lines wait for 3 and 4 hoses, 7 in all. With fewer than two assigned requests there
  // are fewer lines.
  return {
    needs: waiting.slice(0, 2).map(
      ({ id }, index): Need => ({
        id: sampleId("partNeed", index + 1),
        requestId: id,
        partId: hose.id,
        quantity: 3 + index,
      }),
    ),
    held: [
      // Lies in its engineer's van.
      { ...filter, ...nothing, requestId: starter.id, warehouseId: sampleId("warehouse", 1), reserved: 1 },
      // Issued for a visit, whose engineer has not taken them over yet.
      ...visits
        .filter(({ hasVisitStock }) => hasVisitStock)
        .map(({ id: visitId, requestId }) => {
          // All three are issued already: nothing is left to issue (3 - 3), and the visit's
          // engineer can receive 3.
          const place = { requestId, visitId, warehouseId: sampleId("warehouse", 2) };
          return { ...filter, ...nothing, ...place, reserved: 3, issued: 3 };
        }),
    ] as Held[],
    /** Counts the changes of each request's parts. */
    versions: new Map<string, number>(),
    confirmed: new Map<string, string>(),
  };
}

const now = () => new Date().toISOString();
/**
 * No date counts as today. The first ten characters of an ISO instant are its day in UTC, and such
 * days can be compared as plain strings.
 */
const dayOf = (instant: string | null) => (instant ?? now()).slice(0, 10);

const sumOf = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0);

type Place = Pick<Held, "partId" | "warehouseId">;
/**
 * The lot is left out on purpose of the key, because used parts are counted per part and
 * warehouse. Nulls are accepted since a request's line may have no warehouse.
 */
const placeKey = ({ partId, warehouseId }: { [F in keyof Place]: string | null }) =>
  `${partId} ${warehouseId}`;

/** What of a part a warehouse holds for the request itself, not for its further visits. */
const heldFor = ({ requestStock }: World, { id }: RequestRecord, place: Place) =>
  requestStock.held.filter(
    (row) => row.requestId === id && !row.visitId && placeKey(row) === placeKey(place),
  );

/**
 * Once the works are reported, the lines of the request tell what was used; before that they tell
 * what is planned. Several lines of the same part and warehouse are added up.
 */
const usedOf = (row: Place, { parts }: RequestRecord) =>
  sumOf(
    parts
      .filter(({ partId, warehouseId }) => partId === row.partId && warehouseId === row.warehouseId)
      .map(({ quantity }) => quantity),
  );

/**
 * An accepted return lowers reserved and raises returned by the same amount, so the sum stays
 * right: 2 reserved and issued with 1 brought back gives 1 - 2 + 1 = 0. With 3 reserved and 2
 * issued, 1 is left.
 */
const notIssued = ({ reserved, issued, returned }: Held) => round2(reserved - issued + returned);
/**
 * What the balance still keeps for this row. With 3 reserved, none issued and 1 released, it is 2.
 */
const stillReserved = (row: Held) => round2(notIssued(row) - (row.released ?? 0));

/** What a repair still needs from the warehouse, received, can bring back. */
function limitsOf(row: Held, request: RequestRecord) {
  // After the report, used parts cannot be brought back: of 3 received with 2 used, 1 may return.
  // Before it, all 3 may.
  const isDone = request.status === "COMPLETED_BY_ENGINEER" || request.status === "CLOSED";
  // Pieces in dispute are neither received nor free to be received, until the issue is corrected.
  const disputed = row.discrepancy?.pending ?? 0;
  return {
    ISSUE: stillReserved(row),
    RECEIVE: round2(row.issued - row.received - disputed),
    REQUEST_RETURN: round2(row.received - row.requestedReturn - (isDone ? usedOf(row, request) : 0)),
    ACCEPT_RETURN: round2(row.requestedReturn - row.returned),
    ...(disputed > 0 && { CORRECT_ISSUE: disputed }),
  };
}

function custodyFor(world: World, user: Person, request: RequestRecord, visitId?: string): StockCustody {
  const keepsStock = can(user.role, "stock:write", COMPANIES[user.company].mode);
  // Without a visitId no visit is found, and the assignee of the request is the one who receives
  // and returns. For a visit it is that visit's engineer.
  const visit = world.visits.find(({ id }) => id === visitId);
  const isAssignee = (visit ? visit.engineerId : request.assignedTo?.id) === user.id;
  const rows = world.requestStock.held
    .filter((row) => row.requestId === request.id && row.visitId === visitId)
    .map((held): StockCustodyRow => {
      const { requestId: _, visitId: _visit, released: _released, ...row } = held;
      const { name, unit } = knownPart(world, row.partId);
      const limits = limitsOf(held, request);
      // A correction is shown only to those who may keep stock; the other limits go to each
      // reader, with the flags below telling what is open to him.
      const { CORRECT_ISSUE, ...plain } = limits;
      return {
        ...row,
        name,
        unit,
        warehouse: knownWarehouse(world, row.warehouseId).name,
        lot: null,
        actionLimits: { ...plain, ...(keepsStock && CORRECT_ISSUE ? { CORRECT_ISSUE } : {}) },
        canIssue: keepsStock && limits.ISSUE > 0,
        canReceive: isAssignee && limits.RECEIVE > 0,
        canReturn: isAssignee && limits.REQUEST_RETURN > 0,
        canAcceptReturn: keepsStock && limits.ACCEPT_RETURN > 0,
      };
    });
  // A request whose parts have not been touched yet has version "0".
  return { version: String(world.requestStock.versions.get(request.id) ?? 0), rows };
}

/**
 * Custody has its own counter beside the request's updatedAt. A movement that skipped it would let
 * a client act on old limits.
 */
const touch = ({ requestStock: { versions } }: World, requestId: string) =>
  versions.set(requestId, (versions.get(requestId) ?? 0) + 1);

/** Reserves a part for a request, or gives back what was reserved. */
export function reserve(
  world: World,
  request: RequestRecord,
  line: { partId: string; warehouseId: string; lotId?: string | null | undefined },
  quantity: number,
): void {
  // Stored rows have null for no lot. An undefined one would not match them, and a second row
  // would appear for the same place.
  const { partId, warehouseId, lotId = null } = line;
  // Booked before the rows are touched, so a refusal by the warehouse leaves them as they were.
  book(world, line, { reserved: quantity });
  const { held } = world.requestStock;
  const known = held.find(
    (row) =>
      row.requestId === request.id &&
      !row.visitId &&
      row.partId === partId &&
      row.warehouseId === warehouseId &&
      row.lotId === lotId,
  );
  if (known) known.reserved = round2(known.reserved + quantity);
  else {
    const nothing = { issued: 0, received: 0, requestedReturn: 0, returned: 0 };
    const place = { requestId: request.id, partId, warehouseId, lotId };
    held.push({ ...place, reserved: quantity, ...nothing, events: [] });
  }
  // A row with nothing reserved and nothing issued has no further use: reserving 2 and giving 2
  // back removes it. The filter makes a new array, so held must be read from the world again after
  // this call.
  world.requestStock.held = held.filter(({ reserved, issued }) => reserved > 0 || issued > 0);
  touch(world, request.id);
}

/**
 * Without a warehouse the line has no source, which marks a part that is not to come from stock.
 */
const plannedPart = (
  world: World,
  { partId, warehouseId, lotId, quantity }: PlannedLine,
): RequestRecord["parts"][number] => {
  const { name, article, unit } = knownPart(world, partId);
  const warehouseName = warehouseId && knownWarehouse(world, warehouseId).name;
  const source = warehouseId ? "STOCK" : null;
  return newPart({ partId, name, article, unit, quantity, source, warehouseId, warehouseName, lotId });
};
interface PlannedLine {
  partId: string;
  warehouseId: string | null;
  lotId?: string | undefined;
  quantity: number;
}

/** Parts that came for a request are reserved for it, and stand among its own. */
export function takeIn(
  world: World,
  request: RequestRecord,
  place: { partId: string; warehouseId: string },
  quantity: number,
): void {
  reserve(world, request, place, quantity);
  // An issued line is not extended, as the added pieces would count as collected too. They get a
  // line of their own then; otherwise 2 on the line and 3 arriving become 5.
  const known = request.parts.find(
    ({ partId, warehouseId, issuedAt }) =>
      partId === place.partId && warehouseId === place.warehouseId && !issuedAt,
  );
  const parts = known
    ? request.parts.map((line) =>
        line === known ? { ...line, quantity: round2(line.quantity + quantity) } : line,
      )
    : [...request.parts, plannedPart(world, { ...place, quantity })];
  changed(request, { parts });
}

/**
 * The pattern admits lower-case hexadecimal digits and dashes, so a path with other letters in
 * this place is not taken for a request.
 */
const REQUEST = "/requests/:id{[0-9a-f-]+}";

/** The parts that are planned for a request, handed to its engineer and brought back. */
export const requestStock = subsystem(sample, (routes, world) => {
  /** Nothing of a refused change stays. */
  const whole = (work: () => void) => {
    // The copy has to be deep, because booking and counting change the rows in place. On failure
    // the arrays are replaced, so rows found earlier no longer belong to the world.
    const before = structuredClone({ balances: world.stock.balances, held: world.requestStock.held });
    try {
      work();
    } catch (failure) {
      world.stock.balances = before.balances;
      world.requestStock.held = before.held;
      throw failure;
    }
  };

  routes.put(`${REQUEST}/planned-parts`, async (c) => {
    const { parts } = await bodyOf(c, plannedPartsSchema);
    const request = companyRequest(world, c);
    assertVersion(request, c.req.header("If-Match"));
    const isOpen = ({ partId, issuedAt }: RequestRecord["parts"][number]) => !!partId && !issuedAt;
    // The old open lines enter with a minus and the new ones with a plus, so the sum per place is
    // the change to reserve. From 2 to 3 it is 1, and for a dropped line of 2 it is -2.
    const before = request.parts.filter(isOpen).map((line) => ({ ...line, quantity: -line.quantity }));
    // Joining turns null and undefined alike into an empty piece, so lines without a lot meet
    // under one key in either form.
    const places = Map.groupBy([...before, ...parts], ({ partId, warehouseId, lotId }) =>
      [partId, warehouseId, lotId].join(" "),
    );
    whole(() => {
      for (const lines of places.values()) {
        const { partId, warehouseId, lotId = null } = lines[0]!;
        // Lines that do not come from a warehouse are planned without a reservation.
        if (!partId || !warehouseId) continue;
        const place = { partId, warehouseId, lotId };
        // The row limits what can be given back. When a line of 2 with 1 issued is dropped, the
        // larger of -2 and -1 is taken, and 1 goes back. Without a row nothing does.
        const row = heldFor(world, request, place).find((known) => known.lotId === lotId);
        // What was issued, or taken from a van without asking, is not reserved any more.
        const change = Math.max(sumOf(lines.map(({ quantity }) => quantity)), row ? -stillReserved(row) : 0);
        if (change !== 0) reserve(world, request, place, round2(change));
      }
    });
    // Issued lines and those without a catalogue part are no business of the plan and stay. The
    // record is changed after the stock, so a refused reservation leaves its lines alone.
    const kept = request.parts.filter((known) => !isOpen(known));
    changed(request, { parts: [...kept, ...parts.map((line) => plannedPart(world, line))] });
    return c.json({ updatedAt: request.updatedAt });
  });

  routes.get("/stock/forecast", (c) => {
    assertMay(c.var.user, "stock:read");
    queryOf(c, stockForecastQuerySchema);
    return c.json({ items: forecastFor(world, c.var.user) });
  });

  routes.post(`${REQUEST}/planned-parts/reserve`, async (c) => {
    assertMay(c.var.user, "stock:write");
    const { lineId, expectedQuantity, quantity, ...place } = await bodyOf(c, reserveForecastStockSchema);
    const request = companyRequest(world, c);
    // Takes the stored need and not the copy around it, because its quantity is lowered below. A
    // line whose request is no longer open for planning is not found.
    const need = openNeeds(world, c.var.user).find(({ id }) => id === lineId)?.need;
    if (!need) throw notFound("Позиция уже не ждёт резерва");
    // Guards against two people serving the same line: who saw 3 while another has reserved 1
    // meets 2 here and is refused.
    if (need.quantity !== expectedQuantity)
      throw new AppError("STALE_VERSION", "Очередь изменилась — проверьте количество");
    reserve(world, request, place, quantity);
    need.quantity = round2(need.quantity - quantity);
    world.requestStock.needs = world.requestStock.needs.filter((known) => known.quantity > 0);
    const line = plannedPart(world, { ...place, lotId: place.lotId ?? undefined, quantity });
    changed(request, { parts: [...request.parts, line] });
    return c.body(null, 204);
  });

  routes.get(`${REQUEST}/stock-custody`, (c) => {
    const { visitId } = queryOf(c, stockCustodyQuerySchema);
    return c.json(custodyFor(world, c.var.user, visibleRequest(world, c), visitId));
  });

  /** What came back damaged is kept apart until somebody decides on it. */
  const toQuarantine = (
    request: RequestRecord,
    { partId, warehouseId }: Pick<Held, "partId" | "warehouseId">,
    { damaged, reason }: { damaged: number; reason: string },
  ) => {
    const { article, name, unit } = knownPart(world, partId);
    const { lots } = world.stockLots;
    const lot = quarantinedLot({
      company: request.company,
      partId,
      code: `КАР-${request.number}-${lots.length}`,
      part: { article, name, unit },
      blockReason: reason,
      balances: [{ warehouseId, warehouseName: knownWarehouse(world, warehouseId).name, quantity: damaged }],
      requestId: request.id,
    });
    // The newest lot stands first.
    lots.unshift(lot);
    return lot;
  };

  routes.post(`${REQUEST}/stock-custody`, async (c) => {
    const { user } = c.var;
    const body = await bodyOf(c, stockCustodyInputSchema);
    const { partId, warehouseId, lotId, action, visitId, discrepancy, inspection } = body;
    const request = visibleRequest(world, c);
    const { version, rows } = custodyFor(world, user, request, visitId);
    // Unlike assertVersion, this demands the header: a call without one never equals the version
    // and is refused.
    if (c.req.header("If-Match") !== version)
      throw new AppError("STALE_VERSION", "Выдачу запчастей изменили. Проверьте количество и повторите");
    const isSame = (row: Pick<Held, "partId" | "warehouseId" | "lotId">) =>
      row.partId === partId && row.warehouseId === warehouseId && row.lotId === lotId;
    // The offered row carries the limits worked out for this user; the stored one, found next, is
    // what gets changed.
    const offered = rows.find(isSame);
    const held = world.requestStock.held.find(
      (row) => row.requestId === request.id && row.visitId === visitId && isSame(row),
    );
    // An action that is not offered has a limit of zero, and without a quantity the whole limit is
    // meant. Zero itself passes only with a discrepancy, as when nothing of an issue has arrived.
    const limit = offered?.actionLimits?.[action] ?? 0;
    const quantity = body.quantity ?? limit;
    if (!held || quantity > limit || (quantity === 0 && !discrepancy))
      throw new AppError("VALIDATION_ERROR", "Столько отметить нельзя");
    const add = (figure: Figures, amount = quantity) => {
      held[figure] = round2(held[figure] + amount);
    };
    whole(() => {
      if (action === "ISSUE") {
        // The balance and its reserved part fall together, so what is free for others stays the
        // same: 12 with 3 reserved becomes 10 with 1 after an issue of 2, and 9 are free both
        // times.
        book(world, held, { quantity: -quantity, reserved: -quantity });
        add("issued");
      }
      if (action === "RECEIVE") add("received");
      if (action === "REQUEST_RETURN") add("requestedReturn");
      if (action === "ACCEPT_RETURN") {
        const damaged = inspection?.damaged ?? 0;
        // What is whole is free for other requests.
        book(world, held, { quantity: quantity - damaged });
        add("returned");
        // Without this, the returned pieces would count as waiting for another issue to the same
        // request.
        add("reserved", -quantity);
      }
      if (action === "CORRECT_ISSUE") {
        // The missing pieces were never handed over, so they go back to the shelf and stay
        // reserved. With 3 issued and 1 in dispute, issued becomes 2 and one can be issued again.
        book(world, held, { quantity, reserved: quantity });
        add("issued", -quantity);
      }
    });
    // Made after the booking has succeeded, so a refused return leaves no lot behind.
    const damagedLot = inspection && toQuarantine(request, held, inspection);
    // What was expected less what was found: of 3 issued, 2 received leaves 1 pending, and the
    // limit for receiving drops to 0.
    const open = discrepancy && { ...discrepancy, id: randomUUID(), pending: round2(limit - quantity) };
    if (open) held.discrepancy = open;
    if (action === "CORRECT_ISSUE") held.discrepancy = null;
    held.events.push({
      action,
      quantity,
      at: now(),
      by: user.fullName,
      ...(open && { discrepancy: open }),
      ...(damagedLot && {
        inspection: { ...inspection, lotId: damagedLot.id, lotCode: damagedLot.code },
      }),
    });
    // A partial issue leaves the lines open. They are stamped once all that was reserved has left
    // the warehouse.
    if (action === "ISSUE" && notIssued(held) <= 0) markIssued(request, held);
    touch(world, request.id);
    return c.json(custodyFor(world, user, request, visitId));
  });

  const reconciliation = (user: Person, request: RequestRecord): StockReconciliationRecord => {
    const rows = world.requestStock.held
      .filter(({ requestId, visitId }) => requestId === request.id && !visitId)
      .map(({ partId, warehouseId, lotId, reserved }) => {
        const { name, article, unit } = knownPart(world, partId);
        const used = usedOf({ partId, warehouseId }, request);
        // Of 3 reserved with 2 used, 1 is to be released. Using more than was reserved gives zero
        // and not a negative release.
        const release = round2(Math.max(0, reserved - used));
        return { partId, warehouseId, lotId, name, article, unit, reserved, used, release };
      });
    const confirmedAt = world.requestStock.confirmed.get(request.id) ?? null;
    const review = { reserved: [], held: [], rows, confirmedAt, released: confirmedAt !== null };
    const mayConfirm = can(user.role, "stock:write", COMPANIES[user.company].mode);
    // The version is the request's own updatedAt here, not the custody counter. A request that
    // holds no parts has no review, and one that was confirmed is not offered for confirmation
    // again.
    return {
      review: rows.length > 0 ? review : null,
      version: request.updatedAt,
      canConfirm: mayConfirm && !confirmedAt && rows.length > 0,
    };
  };

  routes.get(`${REQUEST}/stock-reconciliation`, (c) =>
    c.json(reconciliation(c.var.user, visibleRequest(world, c))),
  );

  routes.post(`${REQUEST}/stock-reconciliation/confirm`, (c) => {
    assertMay(c.var.user, "stock:write");
    const request = visibleRequest(world, c);
    assertVersion(request, c.req.header("If-Match"));
    // Repeating this without changes in between frees nothing more, because each row remembers
    // what it has released.
    releaseUnused(world, request);
    world.requestStock.confirmed.set(request.id, now());
    return c.json(reconciliation(c.var.user, request));
  });
});

/** The engineer need not collect these any more. */
function markIssued(request: RequestRecord, { partId, warehouseId }: Held): void {
  // Lots are not compared: each line of this part from this warehouse is stamped.
  changed(request, {
    parts: request.parts.map((line) =>
      line.partId === partId && line.warehouseId === warehouseId ? { ...line, issuedAt: now() } : line,
    ),
  });
}

/** What was used and has not left its warehouse yet. */
function notTaken(world: World, request: RequestRecord, place: Place): number {
  const rows = heldFor(world, request, place);
  // Pieces announced for return no longer count as being with the engineer.
  const inHand = sumOf(rows.map(({ issued, requestedReturn }) => issued - requestedReturn));
  const waiting = { ...request, parts: request.parts.filter(({ issuedAt }) => !issuedAt) };
  // Two limits meet here: the lines without a mark of issue, and the use that exceeds what is in
  // hand. With 2 used and 1 of them issued on a line that is still open, the smaller of 2 and 2 -
  // 1 leaves 1 to take.
  return round2(Math.max(0, Math.min(usedOf(place, waiting), usedOf(place, request) - inHand)));
}

/** Other requests may have what this one did not need. */
function releaseUnused(world: World, request: RequestRecord): void {
  const own = world.requestStock.held.filter((row) => row.requestId === request.id && !row.visitId);
  for (const rows of Map.groupBy(own, placeKey).values()) {
    // The need is counted for the whole place and then spread over its rows in order, as one part
    // may be reserved from several lots.
    let needed = notTaken(world, request, rows[0]!);
    for (const row of rows) {
      const kept = Math.min(needed, stillReserved(row));
      // With 3 still reserved and 2 needed, 2 are kept and 1 is freed. The row's reserved figure
      // stays, and the freed piece is noted in released.
      const left = round2(stillReserved(row) - kept);
      needed = round2(needed - kept);
      correct(world, row, { reserved: -left });
      row.released = round2((row.released ?? 0) + left);
    }
  }
}

/** With the works closed, the parts that were used leave their warehouses, unless they were issued before. */
export function takeUsed(world: World, request: RequestRecord): void {
  // Lines without a part or a warehouse did not come from stock, and issued ones left it when they
  // were handed out.
  const taken = request.parts.filter((line) => line.partId && line.warehouseId && !line.issuedAt);
  for (const lines of Map.groupBy(taken, placeKey).values()) {
    const { partId, warehouseId } = lines[0]!;
    const place = { partId: partId!, warehouseId: warehouseId! };
    // Has to be worked out before the rows change, as it reads their issued figures.
    let left = notTaken(world, request, place);
    // The balance may fall below zero here: 8 litres reported from a van with 7.5 leave -0.5,
    // which shows that the stock figure was wrong.
    correct(world, place, { quantity: -left });
    for (const row of heldFor(world, request, place)) {
      const issued = Math.min(left, notIssued(row));
      // What the reconciliation has released is not released again.
      const reserved = Math.min(issued, stillReserved(row));
      correct(world, place, { reserved: -reserved });
      // If more is used than the reconciliation kept, the release shrinks. With 3 reserved, 2
      // released and now 2 used, only 1 is still reserved to book off; released becomes 2 - 2 + 1
      // = 1, and nothing remains reserved.
      row.released = round2((row.released ?? 0) - issued + reserved);
      row.issued = round2(row.issued + issued);
      // Used parts have evidently reached the engineer, so they count as received without his
      // confirming it.
      row.received = round2(row.received + issued);
      // What exceeds all rows was never reserved. It has left the balance above and needs no row.
      left = round2(left - issued);
    }
  }
  // The stamp keeps a second call from booking the same lines again.
  if (taken.length > 0)
    changed(request, {
      parts: request.parts.map((line) => (taken.includes(line) ? { ...line, issuedAt: now() } : line)),
    });
  // Less may have been used than at the reconciliation, if the works came back after it.
  if (world.requestStock.confirmed.has(request.id)) releaseUnused(world, request);
  touch(world, request.id);
}

/** What is on its way of a part. */
const ordersOf = ({ partQuotes }: World, { company }: Person, partId: string) =>
  partQuotes.list.flatMap(({ id: quoteId, number, company: buyer, lines, order }) => {
    // Orders of other companies, quotes without an order and orders that are not on their way
    // contribute nothing.
    if (buyer !== company || !order || !isInTransit(order.status)) return [];
    const asked = lines.find((line) => line.partId === partId);
    // An order line knows the part only through the line of the quote it came from.
    const line = order.lines.find(({ quoteLineId }) => quoteLineId === asked?.id);
    return line && outstanding(line) > 0
      ? { quoteId, number, on: expectedOn(order), quantity: outstanding(line) }
      : [];
  });

/** What the repairs that are still ahead wait for. */
export const openNeeds = ({ requestStock, requests }: World, user: Person) =>
  requestStock.needs.flatMap((need) => {
    const request = requests.find(({ id }) => id === need.requestId);
    const isWaiting = request && isOpenForPlanning(request.status) && canSee(user, request);
    // Gives a copy with its request for reading, and the stored need beside it for the caller who
    // has to lower its quantity.
    return isWaiting ? [{ ...need, need, request }] : [];
  });

function forecastFor(world: World, user: Person): ForecastItem[] {
  const needs = openNeeds(world, user);
  // The forecast starts from the first open need; when there is none, the list is empty.
  const partId = needs[0]?.partId;
  if (!partId) return [];
  const { article, name, unit } = knownPart(world, partId);
  const sources = world.stock.balances.flatMap((row) => {
    const { kind, name: warehouse } = knownWarehouse(world, row.warehouseId);
    const quantity = round2(row.quantity - row.reserved);
    // Vans are no source for the queue, nor is a warehouse where all that lies there is reserved.
    if (row.partId !== partId || kind !== "CENTRAL" || quantity <= 0) return [];
    return [{ warehouseId: row.warehouseId, lotId: null, warehouse, lot: null, quantity }];
  });
  const free = sources.reduce((sum, { quantity }) => sum + quantity, 0);
  const wanted = needs.reduce((sum, { quantity }) => sum + quantity, 0);
  // A shortage exists only when the needs exceed the free stock: 7 wanted with 5 free lack 2,
  // while 7 free give no item at all.
  if (wanted <= free) return [];
  const rows = needs.map(({ id, quantity, request }) => ({
    id,
    requestId: request.id,
    number: request.number,
    title: request.title,
    on: dayOf(request.plannedAt),
    quantity,
  }));
  // Those ahead in the queue are served first, so the whole shortage is shown at the last repair.
  // Its planned day also decides whether an order arrives in time.
  const last = needs.at(-1)!;
  return [
    {
      key: partId,
      partId,
      article,
      name,
      unit,
      shortage: round2(wanted - free),
      neededOn: rows[0]!.on,
      free,
      queue: { rows, sources },
      repairs: [
        {
          id: last.request.id,
          number: last.request.number,
          title: last.request.title,
          on: dayOf(last.request.plannedAt),
          shortage: round2(wanted - free),
          model: last.request.equipment.model,
          options: [
            ...sources.map(({ warehouseId, warehouse, quantity }) => ({
              kind: "STOCK" as const,
              warehouseId,
              warehouse,
              partId,
              quantity,
            })),
            ...ordersOf(world, user, partId).map(({ on, ...order }) => ({
              kind: "ORDER" as const,
              ...order,
              on,
              inTime: on <= dayOf(last.request.plannedAt),
            })),
          ],
        },
      ],
    },
  ];
}
