import { sampleId } from "../sampleId";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { type FieldWorkRecord, newFieldWork, shownFieldWork } from "./fieldWorkRecords";
import { movedVisit } from "./fieldWorkSample";
import { visibleRequest } from "./requestRules";

const HOUR = 3_600_000;
const hoursFromNow = (hours: number) => new Date(Date.now() + hours * HOUR).toISOString();

/** One repair waits for its first window, another had its window moved and is under way. */
function sample(world: World): FieldWorkRecord[] {
  const { requests } = world;
  const idOf = (title: string) =>
    requests.find((request) => request.title === title && request.company === "fleet")!.id;
  const photo = sampleId("intakePhoto", 2);
  return [
    newFieldWork(idOf("Стук в заднем мосту"), {
      reports: [
        {
          id: sampleId("intake", 20),
          name: "Медведев Тимур Рашидович",
          createdAt: hoursFromNow(-3),
          description: "Стучит справа сзади, на спуске сильнее.",
          photos: [{ id: photo, url: `/api/v1/intakes/photos/${photo}` }],
        },
      ],
    }),
    newFieldWork(idOf("Не держит стояночный тормоз"), {
      visit: {
        startsAt: hoursFromNow(2),
        endsAt: hoursFromNow(5),
        confirmedAt: hoursFromNow(-5),
        version: hoursFromNow(-5),
      },
      rescheduleHistory: [
        {
          previousStartsAt: hoursFromNow(-2),
          previousEndsAt: hoursFromNow(1),
          startsAt: hoursFromNow(2),
          endsAt: hoursFromNow(5),
          delayCause: "PARTS",
          reason: "Колодки привезут к обеду",
          proposedAt: hoursFromNow(-6),
          confirmedAt: hoursFromNow(-5),
        },
      ],
      journey: {
        departedAt: hoursFromNow(-1),
        expectedAt: hoursFromNow(3),
        delayReason: "Размыло дорогу у моста",
      },
    }),
    newFieldWork(idOf("Течь радиатора"), { warranty: { laborUntil: "2027-06-30", partsUntil: null } }),
    movedVisit(world),
  ];
}

export const FIELD_WORK = "/fleet/field-work/:id{[0-9a-f-]+}";

/** What a fleet's repair on site needs: who comes when, and what has to be ready by then. */
export const fieldWork = subsystem(sample, (routes, world) => {
  routes.get(FIELD_WORK, (c) => c.json(shownFieldWork(world, visibleRequest(world, c), c.var.user)));
});
