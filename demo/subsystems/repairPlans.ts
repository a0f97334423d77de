/*
 * Keeps what is known of a repair ahead: diagnosis and pass date on the request itself, the
 * forecast in a map of its own by request id. Writes to the diagnosis and the forecast carry in
 * `If-Match` the version the caller has read, and an outdated one is refused. A forecast that
 * moves to another day remembers the day before it and adds a line to its history. The pass routes
 * read people's pass cards and turn them into a request text or a PDF.
 */
import { z } from "zod";
import type { PassPerson } from "@/company/pass/passRecords";
import { PASS_LIMITS } from "@/company/pass/passRules";
import { STATUS_META } from "@/model/requests/requestCodes";
import { diagnosticResolutionInputSchema, requestDiagnosticsSchema } from "@/model/requests/reviewBodies";
import { AppError } from "@/model/server/errors";
import { day } from "@/model/server/fields";
import { addDaysIso } from "@/model/time/days";
import { passRequestText } from "@/platform/company/passRequestText";
import { FORECAST_PARTIES } from "@/requests/forecast/forecastParties";
import {
  DELIVERY_DECISIONS,
  type Forecast,
  type RepairForecastRecord,
} from "@/requests/forecast/forecastRules";
import { EMPTY_PDF } from "../emptyPdf";
import { bodyOf } from "../http";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import {
  assertMay,
  assertVersion,
  changed,
  companyRequest,
  detailFor,
  may,
  visibleRequest,
} from "./requestRules";

/**
 * Trimming comes before the length check, so spaces do not count: with a minimum of 3, "  ab " is
 * refused as two characters.
 */
const text = (min: number) => z.string().trim().min(min).max(500);
/**
 * `changeReason` must be sent but may be null. `deliveryDecision` may be left out or be null, and
 * the two differ in the handler: left out keeps the stored decision, null clears it.
 */
const forecastSchema = z.object({
  expectedOn: day,
  blocker: text(0),
  nextParty: z.enum(FORECAST_PARTIES),
  nextStep: text(3),
  changeReason: text(1).nullable(),
  deliveryDecision: z.object({ action: z.enum(DELIVERY_DECISIONS), dueOn: day }).nullish(),
});

const passSchema = z.object({
  userIds: z
    .array(z.uuid())
    .min(1)
    .max(PASS_LIMITS.MAX_PEOPLE, `Не больше ${PASS_LIMITS.MAX_PEOPLE} человек`),
  from: day,
  to: day,
  format: z.enum(["text", "pdf"]),
});

/**
 * `canEdit` is not stored, because it depends on who reads the forecast and on the request's
 * status at that time.
 */
type Stored = Pick<RepairForecastRecord, "forecast" | "history">;

/**
 * Seeds a forecast that has already slipped once, for the request with this title, which must
 * exist in the world. If today is 2030-01-01, the day moved from 2030-01-02 to 2030-01-04.
 */
function sample({ requests }: World) {
  const crane = requests.find(({ title }) => title === "Не поднимает стрелу крана")!;
  const today = new Date().toISOString().slice(0, 10);
  const forecast: Forecast = {
    expectedOn: addDaysIso(today, 3),
    blocker: "Нет распределителя",
    nextParty: "SUPPLIER",
    nextStep: "Отгрузить распределитель",
    deliveryDecision: null,
    previousOn: addDaysIso(today, 1),
    changeReason: "Поставщик задержал отгрузку",
    updatedAt: new Date().toISOString(),
  };
  // Repeats the move held in the forecast; the days and the reason must agree in both places.
  const moved = {
    at: forecast.updatedAt,
    from: addDaysIso(today, 1),
    to: forecast.expectedOn,
    reason: "Поставщик задержал отгрузку",
  };
  return new Map<string, Stored>([[crane.id, { forecast, history: [moved] }]]);
}

/** What a request's card knows of the repair ahead: its diagnosis, its forecast, the pass to its site. */
export const repairPlans = subsystem(sample, (routes, world) => {
  routes.patch("/requests/:id/diagnostics", async (c) => {
    const found = await bodyOf(c, requestDiagnosticsSchema);
    const request = companyRequest(world, c);
    // The version is checked before the right to edit, so a caller with an outdated card is told
    // to reload first.
    assertVersion(request, c.req.header("If-Match"));
    // The right sits on the request's own diagnostics; a request without any is refused as well.
    if (!request.diagnostics?.canEdit) throw new AppError("FORBIDDEN", "Недостаточно прав");
    // Merging keeps the stored fields that the input does not carry, the edit flags among them.
    changed(request, { diagnostics: { ...request.diagnostics, ...found } });
    return c.json(detailFor(c.var.user, request));
  });

  routes.put("/requests/:id/diagnostic-resolution", async (c) => {
    const cause = await bodyOf(c, diagnosticResolutionInputSchema);
    const request = companyRequest(world, c);
    assertVersion(request, c.req.header("If-Match"));
    if (!request.diagnostics?.canConfirm) throw new AppError("FORBIDDEN", "Недостаточно прав");
    // The time of confirmation comes from the server, and a second confirmation replaces the first
    // as a whole.
    const resolution = { ...cause, confirmedAt: new Date().toISOString() };
    changed(request, { diagnostics: { ...request.diagnostics, resolution } });
    return c.json(detailFor(c.var.user, request));
  });

  // A request without a forecast reads as a null forecast with an empty history, so reading and
  // the first write need no special case. Nothing is put into the map here.
  const forecastOf = (id: string): Stored => world.repairPlans.get(id) ?? { forecast: null, history: [] };

  routes.get("/requests/:id/repair-forecast", (c) => {
    const { id, status } = visibleRequest(world, c);
    // Tells the client in advance what the write below checks: the right to update, and a status
    // that is not final.
    const canEdit = may(c.var.user, "request:update") && !STATUS_META[status].terminal;
    return c.json({ ...forecastOf(id), canEdit } satisfies RepairForecastRecord);
  });

  routes.patch("/requests/:id/repair-forecast", async (c) => {
    const { changeReason, ...body } = await bodyOf(c, forecastSchema);
    const { id, status } = companyRequest(world, c);
    assertMay(c.var.user, "request:update");
    if (STATUS_META[status].terminal) throw new AppError("INVALID_TRANSITION", "Заявка уже завершена");
    const { forecast: last, history } = forecastOf(id);
    // `updatedAt` serves as the version. For the first forecast both sides are undefined, so the
    // header must be left out; once a forecast exists, a missing header is stale.
    if (last?.updatedAt !== c.req.header("If-Match")) {
      throw new AppError("STALE_VERSION", "Прогноз уже изменили. Проверьте новый и повторите");
    }
    const at = new Date().toISOString();
    // Holds the old day and the reason when the expected day really changes; it is falsy for a
    // first forecast or an unchanged day.
    const moved = last &&
      last.expectedOn !== body.expectedOn && { from: last.expectedOn, reason: changeReason ?? "" };
    // Order matters here. The last forecast comes first, so `previousOn` and `changeReason`
    // survive an edit that leaves the day alone, and the new values then override. A reason sent
    // without a move is dropped, since it was taken out of `body` above.
    const forecast: Forecast = {
      ...last,
      ...body,
      deliveryDecision:
        body.deliveryDecision === undefined ? (last?.deliveryDecision ?? null) : body.deliveryDecision,
      ...(moved && { previousOn: moved.from, changeReason: moved.reason }),
      updatedAt: at,
    };
    // Newest move first. An unchanged day leaves the history as it was.
    const moves = moved ? [{ at, to: body.expectedOn, ...moved }, ...history] : history;
    world.repairPlans.set(id, { forecast, history: moves });
    return c.json({ forecast, history: moves, canEdit: true } satisfies RepairForecastRecord);
  });

  routes.get("/pass-data", (c) => {
    assertMay(c.var.user, "pass:read");
    // Lists the user's own company, with a flag and the vehicle; birth dates and passports stay
    // out of this answer.
    const people = world.users.filter(({ company }) => company === c.var.user.company);
    return c.json(
      people.map(({ id, fullName, role }): PassPerson => {
        const pass = world.companyCards.passes.get(id);
        return { userId: id, fullName, role, filled: !!pass, vehicle: pass?.vehicle ?? null };
      }),
    );
  });

  routes.post("/requests/:id/pass-request", async (c) => {
    const { userIds, from, to, format } = await bodyOf(c, passSchema);
    const { user } = c.var;
    assertMay(user, "pass:read");
    const request = companyRequest(world, c);
    const people = userIds.flatMap((id) => {
      // A person without a pass card falls back to an empty object, so both required fields are
      // undefined and the person is left out below.
      const { birthDate, passport, vehicle = null } = world.companyCards.passes.get(id) ?? {};
      const fullName = world.users.find((known) => known.id === id)?.fullName ?? "";
      return birthDate && passport ? [{ fullName, birthDate, passport, vehicle }] : [];
    });
    // One incomplete person refuses the whole request: with 3 ids and 2 complete cards, 2 is less
    // than 3.
    if (people.length < userIds.length) {
      throw new AppError("VALIDATION_ERROR", "Не у всех внесены паспортные данные");
    }
    // Stamped after the check and before the format is chosen, so a refusal leaves no date and
    // both formats leave one.
    changed(request, { passIssuedAt: new Date().toISOString() });
    if (format === "pdf") return c.body(EMPTY_PDF, 200, { "Content-Type": "application/pdf" });
    const { site, number, equipment } = request;
    const machine = `${equipment.model} ${equipment.inventoryNumber}`;
    const company = world.companies[user.company];
    const visit = { site, company, from, to, request: { number, machine }, people, contact: user };
    return c.json({ text: passRequestText(visit) });
  });
});
