/*
 * Keeps the demo's machine substitutions in memory and serves them to the office, which books and
 * cancels them, and to the operators, who receive and return the machines. Nothing stores a
 * status: it follows from cancelledAt and the number of events, where none means waiting for
 * receipt, one means on site and two means finished. A booking needs an open downtime of the
 * original and a free machine like it. The routes change the records in world.substitutions in
 * place, so both sides see a change at once.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { z } from "zod";
import type { FleetSubstitutions, Substitution } from "@/fleet/substitution/substitutionRecords";
import { fleetSubstitutionEventSchema, fleetSubstitutionSchema } from "@/model/fleet/machineBodies";
import { AppError } from "@/model/server/errors";
import { dots } from "@/model/text/texts";
import type { SubstitutionRow } from "@/operator/operatorRecords";
import { bodyOf, checked, type Env, notFound } from "../http";
import { sampleId } from "../sampleId";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { companyMachine, type Machine } from "./equipment";
import { assertMay, may } from "./requestRules";

/** A machine that works in place of one that stands. */
interface SubstitutionRecord
  extends Pick<Substitution, "id" | "startsAt" | "endsAt" | "cancelledAt" | "events"> {
  /**
   * Both machines are the objects themselves, since the routes compare them with ===; a copy with
   * the same id would not match.
   */
  original: Machine;
  substitute: Machine;
  siteId: string;
  /** Who receives it, and returns it. */
  operatorId: string | undefined;
}

const HOUR = 3_600_000;
/**
 * A negative count gives a time ahead: hoursAgo(-72) is three days from now.
 */
const hoursAgo = (hours: number) => new Date(Date.now() - hours * HOUR).toISOString();
const name = ({ inventoryNumber, model }: Machine) => dots(inventoryNumber, model);

const photo = (id: string) => ({ id, url: `/api/v1/intakes/photos/${id}` });

/**
 * Looks its machines up in the equipment, which therefore has to be built first.
 */
function sample({ equipment }: World): SubstitutionRecord[] {
  const machine = (number: string) => equipment.find(({ inventoryNumber }) => inventoryNumber === number)!;
  const original = machine("БЛ-101");
  const record = (number: number, substitute: string, from: number, to: number): SubstitutionRecord => ({
    id: sampleId("substitution", number),
    original,
    substitute: machine(substitute),
    siteId: original.site!.id,
    operatorId: original.operators?.[0]?.id,
    startsAt: hoursAgo(from),
    endsAt: hoursAgo(to),
    cancelledAt: null,
    events: [],
  });
  const event = {
    at: hoursAgo(700),
    operatorName: "Медведев Тимур Рашидович",
    photo: photo(sampleId("substitution photo", 1)),
  };
  // The first has no events and is still active, so its machine is taken. The second ran from 700
  // to 640 hours ago and has both events, so its machine is free again.
  return [
    record(1, "БЛ-1010", 1, -72),
    {
      ...record(2, "БЛ-1004", 700, 640),
      events: [
        { ...event, phase: "RECEIVE", engineHours: 1048, condition: "Исправна, бак полный" },
        {
          ...event,
          phase: "RETURN",
          at: hoursAgo(640),
          engineHours: 1102,
          condition: "Треснуло левое зеркало",
          photo: photo(sampleId("substitution photo", 2)),
        },
      ],
    },
  ];
}

const eventForm = z.object({ files: z.file() });

/** A fleet's machines that stand in for others, as the office and their operators see them. */
export const substitutions = subsystem(sample, (routes, world) => {
  // The planned dates play no part: a machine kept past endsAt stays taken until its return, the
  // second event, is recorded.
  const isActive = ({ cancelledAt, events }: SubstitutionRecord) => !cancelledAt && events.length < 2;
  const assertNotCancelled = ({ cancelledAt }: SubstitutionRecord) => {
    if (cancelledAt) throw new AppError("INVALID_TRANSITION", "Подмену уже отменили");
  };
  const siteOf = ({ siteId }: SubstitutionRecord) => world.sites.find(({ id }) => id === siteId)?.name ?? "";
  const standing = ({ id }: Machine) =>
    world.operators.downtimes.find(({ equipmentId, endedAt }) => equipmentId === id && !endedAt);
  const machineOf = (c: Context<Env>) => companyMachine(world, c);

  // Offers machines of the same company, kind and branch that neither stand nor work elsewhere as
  // a substitute. At a booking the original stands, so the same test keeps it from replacing
  // itself.
  const candidatesFor = (machine: Machine) =>
    world.equipment
      .filter(
        (other) =>
          other.company === machine.company &&
          other.kind === machine.kind &&
          other.branchName === machine.branchName &&
          !standing(other) &&
          !world.substitutions.some((known) => isActive(known) && known.substitute === other),
      )
      // Of the sample's hundreds the nearest are enough.
      .slice(0, 5);

  const PATH = "/fleet/equipment/:id/substitutions";
  routes.get(PATH, (c) => {
    const machine = machineOf(c);
    const answer: FleetSubstitutions = {
      downtimeId: standing(machine)?.id ?? null,
      editable: may(c.var.user, "request:assign"),
      candidates: candidatesFor(machine).map(({ id, inventoryNumber }) => ({ id, number: inventoryNumber })),
      sites: world.sites
        .filter(({ company }) => company === machine.company)
        .map(({ id, name: site }) => ({ id, name: site })),
      substitutions: world.substitutions
        .filter(({ original }) => original === machine)
        .map((record) => {
          const { id, substitute, startsAt, endsAt, cancelledAt, events } = record;
          const place = { equipmentId: substitute.id, equipment: name(substitute), site: siteOf(record) };
          return { id, ...place, startsAt, endsAt, cancelledAt, active: isActive(record), events };
        }),
    };
    return c.json(answer);
  });

  routes.post(PATH, async (c) => {
    assertMay(c.var.user, "request:assign");
    const original = machineOf(c);
    const { equipmentId, ...planned } = await bodyOf(c, fleetSubstitutionSchema);
    if (!standing(original)) throw new AppError("INVALID_TRANSITION", "Машина уже работает");
    // The list is worked out anew, so a machine taken since the form was opened is refused, and so
    // is one beyond the first five. Nothing is awaited from here to the unshift, so two bookings
    // cannot take the same machine.
    const substitute = candidatesFor(original).find(({ id }) => id === equipmentId);
    if (!substitute) throw new AppError("INVALID_TRANSITION", "Эта машина уже занята");
    // Fixed at booking: a later change of the machine's operators does not move the task. Without
    // an operator the record is on nobody's list.
    const operatorId = original.operators?.[0]?.id;
    const record = { id: randomUUID(), original, substitute, operatorId, cancelledAt: null, events: [] };
    world.substitutions.unshift({ ...record, ...planned });
    return c.json({ id: record.id }, 201);
  });

  routes.put(`${PATH}/:substitution/cancel`, (c) => {
    assertMay(c.var.user, "request:assign");
    const original = machineOf(c);
    const record = world.substitutions.find(
      (known) => known.id === c.req.param("substitution") && known.original === original,
    );
    if (!record) throw notFound("Подмена не найдена");
    assertNotCancelled(record);
    // Once received, the machine has to come back through a RETURN event instead.
    if (record.events.length > 0) throw new AppError("INVALID_TRANSITION", "Машину уже получили на объекте");
    record.cancelledAt = new Date().toISOString();
    return c.body(null, 204);
  });

  // Indexed by the number of events so far: 0 gives RECEIVE, 1 gives RETURN, and 2 gives
  // undefined, which ends the sequence.
  const ACTIONS = ["RECEIVE", "RETURN"] as const;
  routes.get("/operator/substitutions", (c) => {
    const own = world.substitutions.filter(
      (record) => record.operatorId === c.var.user.id && isActive(record),
    );
    return c.json(
      own.map((record): SubstitutionRow => {
        const { id, original, substitute, startsAt, endsAt, events } = record;
        const machines = { equipment: name(substitute), original: name(original) };
        return {
          id,
          action: ACTIONS[events.length] ?? null,
          ...machines,
          site: siteOf(record),
          startsAt,
          endsAt,
        };
      }),
    );
  });

  routes.post("/operator/substitutions/:id/events", async (c) => {
    const record = world.substitutions.find(({ id }) => id === c.req.param("id"));
    const body = await c.req.parseBody();
    const given = checked(fleetSubstitutionEventSchema, body);
    const { files } = checked(eventForm, body);
    const { id: userId, fullName } = c.var.user;
    // One test covers an unknown id, another operator's record and a phase out of turn. A RECEIVE
    // sent twice fails here the second time, as one event makes RETURN the next phase.
    if (record?.operatorId !== userId || ACTIONS[record.events.length] !== given.phase)
      throw notFound("Подмена уже отмечена");
    assertNotCancelled(record);
    const condition = photo(randomUUID());
    // The file is kept under the id that the event's photo URL carries.
    world.photoFiles.set(condition.id, files);
    record.events.push({
      ...given,
      at: new Date().toISOString(),
      operatorName: fullName,
      photo: condition,
    });
    return c.body(null, 204);
  });
});
