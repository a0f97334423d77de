/*
 * Builds the demo's starting requests from samples, in a fixed order and with running numbers from
 * 1. A plain sample becomes one record, while a deal becomes two, the customer's and the
 * contractor's, which makeDeal then ties together. Each batch starts at the count of records
 * before it plus one, so the batches have to be joined in the order they are made. Machines are
 * looked up in the world by inventory number, so its equipment must be filled first.
 */
import type { World } from "../world";
import { keepAct } from "./actTotals";
import { COMMERCIAL_REPAIRS } from "./commercialSample";
import type { CompanyKey } from "./companies";
import { makeDeal } from "./deals";
import { factoryRequests } from "./factoryRequests";
import { FIELD_REPAIRS } from "./fieldWorkSample";
import { type RequestRecord, requestRecord } from "./requestRecords";
import { REQUESTS, type SampleRequest } from "./requestSample";
import { VISITED_REPAIRS } from "./visitSample";
import { OWNERS_REPAIRS, WARRANTY_REPAIRS } from "./warrantySample";

interface SampleDeal extends SampleRequest {
  /** Who does the works for the machine's owner. */
  contractor: CompanyKey;
  /** None while the contractor still owes an estimate. */
  price?: number;
}

/** For the exchange: those of a company that looks for contractors. */
const WANTED: SampleRequest[] = [
  {
    machine: "БЛ-201",
    title: "Замена уплотнений бортового редуктора",
    description: "Масло течёт из правого бортового редуктора, долив каждую смену. Машина на южном борту.",
    type: "REPAIR",
    priority: "HIGH",
    status: "DRAFT",
    due: 40,
    age: 6,
  },
  {
    machine: "БЛ-102",
    title: "Трещина в раме кузова",
    description: "Трещина у заднего пальца, нужна сварка на месте. Связь с участком: +7 900 555-03-44.",
    type: "REPAIR",
    status: "DRAFT",
    age: 3,
  },
  {
    machine: "БЛ-301",
    title: "Не заводится бульдозер на холоде",
    description: "Стартер крутит, топливо подаётся, запуска нет. Нужен диагност со сканером.",
    type: "DIAGNOSTICS",
    priority: "CRITICAL",
    status: "DRAFT",
    due: 20,
    age: 1,
  },
];

/** The repair of the sample deal did not hold. */
const REPEATED: SampleRequest = {
  machine: "БЛ-201",
  title: "Снова отстаёт правая гусеница",
  description: "Гидромотор хода недавно меняли, машину опять уводит вправо.",
  type: "REPAIR",
  status: "DRAFT",
  due: 90,
  age: 30,
};

const ZUEV = "engineer2@service.example.com";

/**
 * The engineer goes to the contractor's record; the customer's is made without one. In the closed
 * repair the parts come to 78,600 + 20 × 70 = 80,000, while its price of 122,000 is stated apart
 * and not summed here.
 */
const DEALS: SampleDeal[] = [
  {
    machine: "БЛ-301",
    title: "Не держит давление гидросистема",
    description: "Отвал опускается сам, насос гудит под нагрузкой. Нужна диагностика и смета.",
    type: "REPAIR",
    status: "IN_PROGRESS",
    engineer: ZUEV,
    contractor: "service",
    due: 30,
    age: 400,
  },
  {
    machine: "БЛ-201",
    title: "Ремонт гидромотора хода",
    description: "Правая гусеница отстаёт при движении.",
    type: "REPAIR",
    status: "CLOSED",
    engineer: ZUEV,
    contractor: "service",
    price: 122_000,
    report: {
      hours: 8,
      parts: [
        { name: "Гидромотор", article: "ГМ-112", quantity: 1, unit: "шт", unitPrice: 78_600 },
        { name: "Масло гидравлическое", quantity: 20, unit: "л", unitPrice: 70 },
      ],
    },
    due: -300,
    age: 420,
  },
];

/** Its customer got a part of his money back. */
export const REFUNDED: SampleDeal = {
  machine: "БЛ-102",
  title: "Замена тормозных накладок",
  description: "Накладки задних колёс стёрты до заклёпок.",
  type: "REPAIR",
  status: "CLOSED",
  engineer: ZUEV,
  contractor: "service",
  price: 64_000,
  due: -400,
  age: 800,
};

/** Their customers have not paid yet. */
export const UNPAID = {
  /** What he has transferred names no invoice. */
  frame: {
    machine: "БЛ-1010",
    title: "Сварка рамы самосвала",
    description: "Трещина в раме у переднего пальца гидроцилиндра.",
    type: "REPAIR",
    status: "CLOSED",
    engineer: "owner@solo.example.com",
    contractor: "solo",
    price: 96_000,
    due: -100,
    age: 200,
  },
  /** He is late. */
  loader: {
    machine: "ИСП-2",
    title: "Замена шарнира погрузчика",
    description: "Люфт в шарнире сочленения, полурамы стучат на поворотах.",
    type: "REPAIR",
    status: "CLOSED",
    engineer: "owner@solo.example.com",
    contractor: "solo",
    price: 120_000,
    due: -700,
    age: 1400,
  },
} satisfies Record<string, SampleDeal>;

export function sampleRequests(world: World): RequestRecord[] {
  // Read once, so that every record is made against the same moment.
  const now = Date.now();
  const recorded = (samples: SampleRequest[], first: number) =>
    samples.map((sample, index) => {
      // A misspelt inventory number stops the build of the samples: find gives undefined, and
      // reading its site on the next line throws.
      const machine = world.equipment.find(({ inventoryNumber }) => inventoryNumber === sample.machine)!;
      return requestRecord({ ...sample, machine, site: machine.site! }, first + index, world, now);
    });
  // With 10 records here, the two deals take 11 to 14 and the next batch starts at 15. A sample
  // added to an early list moves the numbers of all that follow it.
  const own = recorded([...REQUESTS, ...factoryRequests()], 1);
  const all = [...own, ...dealRecords(DEALS, own.length + 1, world, now)];
  const last = [
    ...Object.values(WARRANTY_REPAIRS),
    ...WANTED,
    ...Object.values(VISITED_REPAIRS),
    REPEATED,
    ...Object.values(FIELD_REPAIRS),
    ...Object.values(COMMERCIAL_REPAIRS),
  ];
  const later = [...all, ...recorded(last, all.length + 1)];
  const settled = [...later, ...dealRecords([REFUNDED], later.length + 1, world, now)];
  const owners = [...settled, ...recorded(Object.values(OWNERS_REPAIRS), settled.length + 1)];
  return [...owners, ...dealRecords(Object.values(UNPAID), owners.length + 1, world, now)];
}

/** Deals of the exchange: the customer's request, and the contractor's own for the same works. */
function dealRecords(
  deals: readonly SampleDeal[],
  first: number,
  world: World,
  now: number,
): RequestRecord[] {
  // A price left out becomes null. The machine is taken out of the sample because there it is an
  // inventory number, while the record is given the machine itself.
  return deals.flatMap(({ contractor, price = null, machine: name, ...sample }, index) => {
    // Two numbers go to a deal: with first at 11, the deals begin at 11, 13 and 15, and the
    // contractor's record takes the number after its customer's.
    const number = first + 2 * index;
    const machine = world.equipment.find(({ inventoryNumber }) => inventoryNumber === name)!;
    const site = machine.site!;
    const customers = requestRecord({ ...sample, engineer: undefined, machine, site }, number, world, now);
    // The site is copied with the contractor as its company; writing to the machine's own site
    // would change the world's equipment.
    const place = { machine, site: { ...site, company: contractor } };
    const contractors = requestRecord({ ...sample, ...place }, number + 1, world, now);
    // Both records must exist before they are tied, and the contractor's act is kept after that.
    // The date promised in the deal is the one planned in the customer's request.
    makeDeal(world, customers, contractors, { price, promisedAt: customers.plannedAt });
    keepAct(contractors);
    return [customers, contractors];
  });
}
