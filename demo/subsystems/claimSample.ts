/*
 * Builds the demo's claims 301 to 307 out of sample requests that the world already holds. A local
 * helper finds the request by its title, makes a fresh record from it and lays the differences of
 * that claim on top. Dates are counted in days from one clock reading, so a claim that is overdue
 * today is still overdue whenever the demo starts. One fully described shipment serves claim 301
 * as it is and is the base that 305 and 306 copy and override. Requests, equipment and users must
 * be in the world before the call.
 */
import { addDaysIso } from "@/model/time/days";
import type { ClaimEvent, ClaimShipment } from "@/model/warranty/claimRecords";
import { sampleId } from "../sampleId";
import type { World } from "../world";
import { type ClaimRecord, newClaim, newCompensation } from "./claimRecords";
import { commercialClaim, commercialRows } from "./commercialRecords";
import { COMMERCIAL_REPAIRS } from "./commercialSample";
import { VISITED_REPAIRS } from "./visitSample";
import { OWNERS_REPAIRS, WARRANTY_REPAIRS } from "./warrantySample";

const DAY = 86_400_000;

/**
 * What sets one claim apart from a newly made one. Events come in shorthand as kind, text and age
 * in days, so ["SENT", null, 34] means sent 34 days ago without a text.
 */
type Change = Partial<Omit<ClaimRecord, "events">> & {
  events?: [ClaimEvent["kind"], string | null, number][];
};

/** Claims at every stage, so that each screen has something to show. */
export function sampleClaims(world: World): ClaimRecord[] {
  const { requests, equipment } = world;
  // Read once, so that dates meant to fall on the same moment agree to the millisecond.
  const now = Date.now();
  const ago = (days: number) => new Date(now - days * DAY).toISOString();
  // The UTC date. Deadlines with a time of day are glued from two parts: with today 2026-03-01 at
  // 09:30 UTC, five days ahead is "2026-03-06" plus "T09:30:00.000Z", the tail of ago(0) from
  // character 10.
  const today = ago(0).slice(0, 10);

  // The title has to match a request in the world exactly. A repair that is missing there stops
  // the whole sample with an error instead of being left out.
  const claim = (sequence: number, repair: { title: string }, change: Change): ClaimRecord => {
    const request = requests.find(({ title }) => title === repair.title)!;
    const made = newClaim(request, sequence);
    // Serial number and year come from the equipment card, not from the request. The commissioning
    // date is then set to 10 February of that year.
    const { serialNumber, year } = equipment.find(({ id }) => id === request.equipment.id)!;
    Object.assign(made.fields.equipment, {
      // Who filed the claim read it on the machine, if its card has none.
      serialNumber: serialNumber ?? "ГР-35-0088",
      commissionedAt: `${year}-02-10`,
    });
    // Ids grow from the claim's sequence and the event's place: the second event of 301 gets 3011
    // and the first of 302 gets 3020. Ten events per claim fit before the numbers would run into
    // the next claim.
    const events = (change.events ?? []).map(
      ([kind, text, days], index): ClaimEvent => ({
        id: sampleId("claim event", sequence * 10 + index),
        kind,
        text,
        createdAt: ago(days),
        document: null,
      }),
    );
    // The order of the spreads matters. The change wins over the new record, but id and events
    // come last, because change.events still holds the shorthand and would otherwise replace the
    // expanded events.
    return { ...made, ...change, id: sampleId("claim", sequence), events };
  };

  // A round trip that is nearly over: shipped 30 days ago, received 26, examined 14, return
  // decided 13 and sent back 2 days ago. The service still has a week to confirm the arrival,
  // hence the stage RECEIVE.
  const shipment: ClaimShipment = {
    carrier: "Деловые линии",
    waybill: "ДЛ-20417",
    trackNumber: "7710024417",
    shippedAt: ago(30).slice(0, 10),
    receivedAt: ago(26),
    receivedNote: "Упаковка целая",
    version: ago(2),
    photoIds: [],
    removedUnit: { name: "Гидромотор ГМ-112", serial: "ГМ-0932" },
    inspection: {
      serial: "ГМ-0932",
      condition: "Корпус без повреждений, вал проворачивается с усилием",
      mismatch: false,
      expertise: {
        assigneeId: sampleId("user", 2),
        assigneeName: "Гусев Андрей Павлович",
        dueOn: addDaysIso(today, -12),
        conclusion: "Раковина в литье корпуса, износ распределителя",
        publishedAt: ago(14),
      },
      disposition: {
        decision: "RETURN",
        text: "Узел исправлен, возвращаем сервису",
        at: ago(13),
        returned: { carrier: "СДЭК", trackNumber: "1200455", shippedAt: ago(2) },
      },
    },
    returnProgress: { stage: "RECEIVE", dueOn: addDaysIso(today, 7), overdue: false, reminded: false },
  };
  // A flat sum, so hours and rate stay null. Claim 301 spreads this and its fulfilment to show a
  // part payment: 20,000 received of 48,500 leaves 28,500, and the promised date passed five days
  // ago.
  const money = newCompensation({
    kind: "MONEY",
    description: "Выезд и работы по замене",
    hours: null,
    rate: null,
    amount: 48_500,
  });
  // Counted in pieces, not money: quantity is set and amount is null.
  const part = newCompensation({
    kind: "PART",
    description: "Гидромотор ГМ-112",
    hours: null,
    rate: null,
    amount: null,
    quantity: 1,
  });

  // The commercial claim is built from a shallow copy of the request with its act set to null, so
  // the request in the world keeps its act. The 307 here must stay equal to the sequence passed to
  // the helper for this claim below.
  const swivel = requests.find(({ title }) => title === COMMERCIAL_REPAIRS.swivel.title)!;
  const commercial = commercialClaim(world, { ...swivel, act: null }, 307, {
    rowIds: commercialRows(swivel)
      .filter(({ title }) => title !== "ТО-500")
      .map(({ id }) => id),
    photoIds: swivel.photos.slice(-2).map(({ id }) => id),
    description: "Раковина в корпусе коллектора, масло выходит через литьё.",
    failedUnit: "Центральный коллектор",
    failureCause: "MANUFACTURING_DEFECT",
    engineHours: 6420,
  });

  // Claims 302 and 305 are past their deadline, while 304 and 307 have five days left. The
  // shipment spreads are shallow: 301, 305 and 306 hold the same photoIds array, so code that adds
  // a photo has to build a new array and not push into this one.
  return [
    claim(301, WARRANTY_REPAIRS.travel, {
      status: "ACCEPTED",
      sentAt: ago(34),
      events: [
        ["SENT", null, 34],
        ["ACCEPTED", "Признан дефект литья корпуса. Заменим гидромотор и возместим работы.", 28],
      ],
      shipment,
      compensations: [
        {
          ...money,
          id: sampleId("compensation", 1),
          fulfilment: {
            ...money.fulfilment!,
            received: 20_000,
            remaining: 28_500,
            dueOn: addDaysIso(today, -5),
            overdue: true,
            canEscalate: true,
            promises: [
              {
                from: addDaysIso(today, -15),
                to: addDaysIso(today, -5),
                reason: "Завод платит после сверки за квартал",
                author: "Котова Марина Львовна",
                at: ago(16),
              },
            ],
            records: [
              {
                id: sampleId("receipt", 1),
                on: addDaysIso(today, -8),
                quantity: 20_000,
                reference: "Выписка за неделю",
              },
            ],
          },
          shipments: [
            {
              id: sampleId("compensation shipment", 1),
              quantity: 20_000,
              reference: "ПП-118",
              sentAt: ago(9),
              status: "SENT",
            },
          ],
        },
        {
          ...part,
          id: sampleId("compensation", 2),
          fulfilment: { ...part.fulfilment!, dueOn: addDaysIso(today, 10) },
        },
      ],
    }),
    claim(302, WARRANTY_REPAIRS.steering, {
      status: "SENT",
      sentAt: ago(12),
      deadlineAt: ago(5),
      events: [["SENT", null, 12]],
    }),
    claim(303, WARRANTY_REPAIRS.swing, {
      status: "INFO_REQUESTED",
      sentAt: ago(6),
      events: [
        ["SENT", null, 6],
        ["INFO_REQUESTED", "Запрошены данные: Фото шильдика, Моточасы.\n\nШильдик редуктора не читается.", 2],
      ],
    }),
    claim(304, VISITED_REPAIRS.valve, {
      status: "SENT",
      sentAt: ago(1),
      deadlineAt: addDaysIso(today, 5) + ago(0).slice(10),
      events: [["SENT", null, 1]],
    }),
    claim(305, OWNERS_REPAIRS.swivelGear, {
      status: "SENT",
      sentAt: ago(9),
      deadlineAt: ago(2),
      events: [["SENT", null, 9]],
      partRequested: true,
      shipment: {
        ...shipment,
        waybill: null,
        trackNumber: "7710031180",
        shippedAt: ago(3).slice(0, 10),
        receivedAt: null,
        receivedNote: null,
        removedUnit: { name: "Редуктор поворота РП-380", serial: "РП-1184" },
        inspection: null,
        returnProgress: null,
      },
    }),
    claim(306, OWNERS_REPAIRS.boom, {
      status: "INFO_REQUESTED",
      sentAt: ago(12),
      events: [
        ["SENT", null, 12],
        ["INFO_REQUESTED", "Запрошены данные: Акт ремонта.", 4],
      ],
      shipment: {
        ...shipment,
        shippedAt: ago(10).slice(0, 10),
        receivedAt: ago(7),
        experts: world.users
          .filter(({ company }) => company === "factory")
          .map(({ id, fullName: name }) => ({ id, name })),
        removedUnit: { name: "Гидроцилиндр стрелы ГЦ-90", serial: "ГЦ-0772" },
        inspection: {
          serial: "ГЦ-0772",
          condition: "Задиры на штоке",
          mismatch: false,
          expertise: {
            assigneeId: sampleId("user", 1),
            assigneeName: "Лапина Ольга Игоревна",
            dueOn: addDaysIso(today, -1),
          },
        },
        returnProgress: null,
      },
    }),
    claim(307, COMMERCIAL_REPAIRS.swivel, {
      ...commercial,
      status: "SENT",
      sentAt: ago(1),
      deadlineAt: addDaysIso(today, 5) + ago(0).slice(10),
      events: [["SENT", null, 1]],
    }),
  ];
}
