import type { World } from "../world";
import { COMPANIES, type CompanyKey } from "./companies";
import { factoryRequests } from "./factoryRequests";
import { type RequestRecord, requestRecord } from "./requestRecords";
import { REQUESTS, type SampleRequest } from "./requestSample";
import { WARRANTY_REPAIRS } from "./warrantySample";

interface SampleDeal extends SampleRequest {
  /** Who does the works for the machine's owner. */
  contractor: CompanyKey;
}

const ZUEV = "engineer2@service.example.com";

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
    due: -300,
    age: 420,
  },
];

export function sampleRequests(world: World): RequestRecord[] {
  const now = Date.now();
  const recorded = (samples: SampleRequest[], first: number) =>
    samples.map((sample, index) => {
      const machine = world.equipment.find(({ inventoryNumber }) => inventoryNumber === sample.machine)!;
      return requestRecord({ ...sample, machine, site: machine.site! }, first + index, world, now);
    });
  const own = recorded([...REQUESTS, ...factoryRequests()], 1);
  const all = [...own, ...dealRecords(own.length + 1, world, now)];
  return [...all, ...recorded(Object.values(WARRANTY_REPAIRS), all.length + 1)];
}

/** Deals of the exchange: the customer's request, and the contractor's own for the same works. */
function dealRecords(first: number, world: World, now: number): RequestRecord[] {
  return DEALS.flatMap(({ contractor, machine: name, ...sample }, index) => {
    const number = first + 2 * index;
    const machine = world.equipment.find(({ inventoryNumber }) => inventoryNumber === name)!;
    const site = machine.site!;
    const customers = requestRecord({ ...sample, engineer: undefined, machine, site }, number, world, now);
    const place = { machine, site: { ...site, company: contractor } };
    const contractors = requestRecord({ ...sample, ...place }, number + 1, world, now);
    const { id, name: company, mode } = COMPANIES[contractor];
    const phone = "+7 900 555-00-00";
    customers.contractorName = company;
    customers.contractor = {
      company: { id, name: company, mode, phone },
      price: null,
      promisedAt: customers.plannedAt,
      request: null,
      changes: [],
      review: null,
      reviewBlocked: null,
    };
    contractors.source = {
      customer: { name: COMPANIES[customers.company].name, phone },
      number: customers.number,
      price: null,
      estimateExpected: true,
      changes: [],
      review: null,
      reviewComplaint: null,
    };
    return [customers, contractors];
  });
}
