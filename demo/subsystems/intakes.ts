/*
 * Keeps breakdown messages and lets the company that they were sent to read them, dismiss them or
 * tie them to one of its requests. Single messages are found by `messageOf`, which matches id and
 * company together, and `shown` takes the company key off before the answer. Dismissing and
 * converting meet in `handle`, which changes the stored message and accepts just those that are
 * still NEW. Convert and attach share one handler, as both point to a request that already exists.
 */
import type { Context } from "hono";
import { z } from "zod";
import type { Intake } from "@/model/requests/intakes";
import { STATUS_META } from "@/model/requests/requestCodes";
import { idSchema } from "@/model/server/bodyFields";
import { AppError } from "@/model/server/errors";
import { bodyOf, type Env, notFound } from "../http";
import { sampleId } from "../sampleId";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import type { CompanyKey } from "./companies";
import { photoAnswer } from "./photos";
import { assertMay } from "./requestRules";

type Message = Intake & { company: CompanyKey };

const HOUR = 3_600_000;

function sample({ equipment, requests }: World): Message[] {
  // `number` sets both the id and the age: message 1 is 5 hours old, message 2 is 10 and message 9
  // is 45, so the sample runs from newest to oldest. `more` is spread last and overrides the
  // defaults.
  const message = (number: number, inventoryNumber: string | null, more: Partial<Intake>): Message => {
    const machine = equipment.find((one) => one.inventoryNumber === inventoryNumber);
    return {
      company: "service",
      id: sampleId("intake", number),
      createdAt: new Date(Date.now() - number * 5 * HOUR).toISOString(),
      name: "Лобанов Пётр",
      phone: "+7 900 555-03-01",
      location: null,
      description: "",
      equipment: machine
        ? {
            id: machine.id,
            inventoryNumber: machine.inventoryNumber,
            manufacturer: machine.manufacturer,
            model: machine.model,
            clientId: machine.site?.client?.id ?? null,
          }
        : null,
      photos: [],
      status: "NEW",
      request: null,
      dismissReason: null,
      statusToken: null,
      machineDown: false,
      ...more,
    };
  };
  // Needs a closed request of the service company, so the world's requests have to be filled
  // before this sample is built. Without one, reading `repaired.equipment` below throws.
  const repaired = requests.find(({ company, status }) => company === "service" && status === "CLOSED")!;
  const photo = sampleId("intakePhoto", 1);
  return [
    message(1, repaired.equipment.inventoryNumber, {
      description: "Опять то же самое, после ремонта прошло две недели.",
      location: "Южный забой",
      machineDown: true,
      photos: [{ id: photo, url: `/api/v1/intakes/photos/${photo}` }],
      previousRepair: { id: repaired.id, number: repaired.number },
      repairWarranty: { laborUntil: "2027-12-31", partsUntil: null },
      repairCheckAnswers: [{ id: "leak", label: "Течи нет", passed: false }],
      canAttach: true,
    }),
    message(2, null, {
      name: "Фёдор",
      phone: "+7 (900) 555-03-77",
      description: "Погрузчик не заводится, стоим у ворот мехдвора.",
    }),
    message(9, null, { name: "Реклама", description: "Предлагаем масла оптом.", status: "DISMISSED" }),
  ];
}

/** Breakdown messages from the public forms. */
export const intakes = subsystem(sample, (routes, world) => {
  const shown = ({ company: _, ...intake }: Message): Intake => intake;

  const messageOf = (c: Context<Env>): Message => {
    // A message of another company gives the same answer as an unknown id, so the answer doesn't
    // tell that it exists.
    const found = world.intakes.find(
      ({ id, company }) => id === c.req.param("id") && company === c.var.user.company,
    );
    if (!found) throw notFound("Обращение не найдено");
    return found;
  };

  /** Closes the message, which can happen once. */
  const handle = (c: Context<Env>, outcome: Pick<Intake, "status" | "request">) => {
    assertMay(c.var.user, "request:create");
    const message = messageOf(c);
    // DISMISSED and CONVERTED are both final here. A second call fails before the assignment and
    // leaves the first outcome as it was.
    if (message.status !== "NEW") throw new AppError("INVALID_TRANSITION", "Обращение уже разобрано");
    Object.assign(message, outcome);
    return c.json(shown(message));
  };

  const convert = async (c: Context<Env>) => {
    const { requestId } = await bodyOf(c, z.object({ requestId: idSchema }));
    const request = world.requests.find(({ id }) => id === requestId);
    // For an unknown id the left side is undefined, which differs from the user's company, so this
    // one test covers both a missing request and a foreign one.
    if (request?.company !== c.var.user.company) throw notFound("Заявка не найдена");
    // The request was checked first: a wrong `requestId` gives NOT_FOUND even if the message has
    // already been handled.
    return handle(c, { status: "CONVERTED", request: { id: request.id, number: request.number } });
  };

  routes.get("/intakes", (c) =>
    c.json(world.intakes.filter(({ company }) => company === c.var.user.company).map(shown)),
  );
  routes.get("/intakes/photos/:id", (c) => photoAnswer(world, c.req.param("id")));
  routes.get("/intakes/:id", (c) => c.json(shown(messageOf(c))));
  routes.post("/intakes/:id/dismiss", (c) => handle(c, { status: "DISMISSED", request: null }));
  routes.post("/intakes/:id/convert", convert);
  routes.post("/intakes/:id/attach", convert);
  routes.get("/intakes/:id/attach-options", (c) => {
    // Stays undefined when the message names no machine, and then no request matches and the list
    // is empty.
    const machineId = messageOf(c).equipment?.id;
    const open = world.requests.filter(
      ({ equipment, status }) => equipment.id === machineId && !STATUS_META[status].terminal,
    );
    return c.json(open.map(({ id, number, title }) => ({ id, number, title })));
  });
});
