/*
 * Keeps shift handovers in one shared list and lets dispatchers list, create, open, acknowledge
 * and readdress them. Creating one freezes the branch's events in a snapshot, which the detail
 * route later compares with the live events to find changed assignees. A handover stays open until
 * its recipient acknowledges it, and from then on the recipient can't be replaced. Creating and
 * readdressing both put a notification in the world's list, tied to the handover by id so that it
 * can be marked read later.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import type {
  FleetHandoverDetail,
  FleetHandoverItem,
  FleetHandoverList,
} from "@/fleet/handover/handoverRecords";
import {
  fleetHandoverInputSchema,
  fleetHandoverQuerySchema,
  fleetHandoverReplaceSchema,
} from "@/model/fleet/dispatchBodies";
import { AppError } from "@/model/server/errors";
import { bodyOf, type Env, notFound, queryOf } from "../http";
import { subsystem } from "../subsystem";
import { workingBranch } from "./fleetCovers";
import type { Person } from "./users";

/**
 * canAcknowledge is left out because it depends on who is looking; shown works it out for each
 * user.
 */
type Handover = Omit<FleetHandoverItem, "canAcknowledge" | "ackDueAt"> &
  Pick<FleetHandoverDetail, "branchName" | "recipientChanges"> & {
    senderId: string;
    recipientId: string;
    ackDueAt: string;
  };

const now = () => new Date().toISOString();
const inMinutes = (minutes: number) => new Date(Date.now() + minutes * 60_000).toISOString();

/** The shifts that fleet dispatchers hand over to each other. */
export const fleetHandovers = subsystem(
  () => [] as Handover[],
  (routes, world) => {
    const { fleetHandovers: handovers } = world;
    const dispatchers = ({ company }: Person, except: readonly string[]) =>
      world.users
        .filter(({ id, role }) => (role === "DISPATCHER" || role === "ADMIN") && !except.includes(id))
        .filter((user) => user.company === company)
        .map(({ id, fullName }) => ({ id, fullName }));
    const shown = (user: Person, handover: Handover): FleetHandoverItem => {
      // The fields named here are dropped and the rest passes through, so a field added to
      // Handover reaches clients unless it is dropped here too.
      const { senderId: _, recipientId, branchName: __, recipientChanges: ___, ...item } = handover;
      return { ...item, canAcknowledge: recipientId === user.id && !item.acknowledgedAt };
    };
    const eventsIn = (branchName: string | null) =>
      world.fleetDay.events.filter((event) => event.branchName === branchName);
    const handoverOf = (c: Context<Env>) => {
      const found = handovers.find(({ id }) => id === c.req.param("id"));
      if (!found) throw notFound("Передача не найдена");
      return found;
    };
    const tell = ({ id, recipientId, branchName }: Handover) =>
      world.notifications.items.unshift({
        userId: recipientId,
        id: randomUUID(),
        code: "N150",
        title: "Вам передали смену",
        body: branchName ?? "Без филиала",
        createdAt: now(),
        readAt: null,
        fleetHandoverId: id,
      });

    // Matches by handover id, whoever was notified, and ??= keeps an earlier read time.
    const markToldRead = ({ id }: Handover) => {
      for (const told of world.notifications.items) if (told.fleetHandoverId === id) told.readAt ??= now();
    };

    routes.get("/fleet/handovers", (c) => {
      const { user } = c.var;
      const { branch } = queryOf(c, fleetHandoverQuerySchema);
      const own = workingBranch(world, user);
      const names = world.equipment
        .filter(({ company }) => company === user.company)
        .map(({ branchName }) => branchName ?? null);
      // A user with a working branch is offered just that one; others get the distinct branches of
      // their company's machines, with null if a machine has none.
      const branches = own ? [own] : [...new Set(names)];
      // A missing branch falls back to the first one offered, while an empty one selects null, the
      // handovers without a branch.
      const branchName = branch === undefined ? (branches[0] ?? null) : branch || null;
      const answer: FleetHandoverList = {
        branchName,
        branches,
        recipients: dispatchers(user, [user.id]),
        items: handovers
          .filter((handover) => handover.branchName === branchName)
          .map((handover) => shown(user, handover)),
      };
      return c.json(answer);
    });

    routes.post("/fleet/handovers", async (c) => {
      const { user } = c.var;
      const { id, branchName, recipientId, note, ackMinutes } = await bodyOf(c, fleetHandoverInputSchema);
      // The id comes from the client, so a repeated request gets the same answer and adds neither
      // a second handover nor a second notification.
      if (handovers.some((known) => known.id === id)) return c.json({ id });
      const recipient = dispatchers(user, [user.id]).find((other) => other.id === recipientId);
      if (!recipient) throw notFound("Диспетчер не найден");
      // The snapshot copies plain values, so later changes to an event don't alter it. A
      // follow-up's due date takes precedence over the event's own deadline.
      const handover: Handover = {
        id,
        branchName,
        senderId: user.id,
        sender: user.fullName,
        recipientId,
        recipient: recipient.fullName,
        createdAt: now(),
        acknowledgedAt: null,
        ackDueAt: inMinutes(ackMinutes),
        note,
        snapshot: eventsIn(branchName).map(({ followUp, deadlineAt, ...event }) => ({
          kind: event.kind,
          sourceId: event.sourceId,
          equipmentId: event.equipmentId,
          requestId: event.requestId,
          number: event.number,
          since: event.since,
          dueAt: followUp?.dueAt ?? deadlineAt,
          assignee: followUp?.assigneeName ?? null,
        })),
        recipientChanges: [],
      };
      handovers.unshift(handover);
      tell(handover);
      return c.json({ id }, 201);
    });

    routes.get("/fleet/handovers/:id", (c) => {
      const { user } = c.var;
      const handover = handoverOf(c);
      const { branchName, recipientChanges, recipientId, senderId, snapshot, acknowledgedAt } = handover;
      const mayReplace = user.id === senderId && !acknowledgedAt;
      const answer: FleetHandoverDetail = {
        ...shown(user, handover),
        branchName,
        recipientChanges,
        replacementCandidates: mayReplace ? dispatchers(user, [senderId, recipientId]) : [],
        newOverdue: [],
        closedDowntime: [],
        reassigned: eventsIn(branchName).flatMap(
          ({ kind, sourceId, requestId, equipmentId, number, followUp }) => {
            // Events match by kind and sourceId together. One that appeared after the handover has
            // no snapshot entry and is skipped; one that went from nobody to a name is listed with
            // previousAssignee null.
            const before = snapshot.find((event) => event.kind === kind && event.sourceId === sourceId);
            const assignee = followUp?.assigneeName ?? null;
            if (!before || before.assignee === assignee) return [];
            const event = { kind, sourceId, requestId, equipmentId, number };
            return [{ ...event, previousAssignee: before.assignee, assignee }];
          },
        ),
      };
      return c.json(answer);
    });

    routes.put("/fleet/handovers/:id/acknowledge", (c) => {
      const handover = handoverOf(c);
      if (handover.recipientId !== c.var.user.id) {
        throw new AppError("FORBIDDEN", "Смену передали другому диспетчеру");
      }
      // Acknowledging again keeps the first time and still answers 204.
      handover.acknowledgedAt ??= now();
      markToldRead(handover);
      return c.body(null, 204);
    });

    routes.put("/fleet/handovers/:id/recipient", async (c) => {
      const { recipientId, ackMinutes, previousDueAt } = await bodyOf(c, fleetHandoverReplaceSchema);
      const handover = handoverOf(c);
      if (handover.acknowledgedAt) {
        throw new AppError("INVALID_TRANSITION", "Получатель уже подтвердил ознакомление");
      }
      // The deadline doubles as a version: if the client saw 10:30 and the handover has since been
      // readdressed with 11:00, the change is refused.
      if (previousDueAt !== handover.ackDueAt) {
        throw new AppError("STALE_VERSION", "Получателя уже сменили. Проверьте передачу");
      }
      // Must run before tell, whose new notification carries the same handover id and would
      // otherwise be marked read at once.
      markToldRead(handover);
      const next = world.users.find(({ id }) => id === recipientId)?.fullName ?? null;
      const change = { id: randomUUID(), at: now(), previous: handover.recipient, next };
      // Updates the record in place, so the list sees it; change is built first because it needs
      // the old recipient's name.
      Object.assign(handover, {
        recipientId,
        recipient: next,
        ackDueAt: inMinutes(ackMinutes),
        recipientChanges: [...handover.recipientChanges, change],
      });
      tell(handover);
      return c.body(null, 204);
    });
  },
);
