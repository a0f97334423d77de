import type { SampleRequest } from "./requestSample";

const ZUEV = "engineer2@service.example.com";

const failed = (failedUnit: string, marks: Partial<NonNullable<SampleRequest["claim"]>> = {}) => ({
  failedUnit,
  failureCause: "MANUFACTURING_DEFECT" as const,
  failedPartSerial: null,
  failedPartBatch: null,
  failedPartNumber: null,
  verdict: null,
  comment: null,
  ...marks,
});

const repair = { type: "WARRANTY", status: "COMPLETED_BY_ENGINEER", engineer: ZUEV, age: 500 } as const;

/** Repairs under the warranty of the machines' makers. Their claims stand in `claimSample.ts`. */
export const WARRANTY_REPAIRS = {
  /** Made by a factory on the platform; nothing is filed yet. */
  pump: {
    ...repair,
    machine: "Э-14",
    title: "Гудит гидронасос экскаватора",
    description: "Насос гудит под нагрузкой и не держит давление, стрела поднимается рывками.",
    claim: failed("Гидронасос", {
      failedPartNumber: "ГН-310",
      failedPartSerial: "ГН-4471",
      failedPartBatch: "П-0426",
    }),
    replacedUnits: [
      {
        removed: "Гидронасос ГН-310",
        removedSerial: "ГН-4471",
        installed: "Гидронасос ГН-310",
        installedSerial: "ГН-5102",
        photoId: null,
      },
    ],
  },
  /** Made by a factory that gets letters; nothing is filed yet. */
  winch: {
    ...repair,
    machine: "К-07",
    title: "Заклинило лебёдку крана",
    description: "Барабан встал под нагрузкой, в редукторе лебёдки разрушен подшипник.",
    claim: failed("Редуктор лебёдки", { failedPartNumber: "РЛ-80" }),
  },
  /** The maker is late with his answer. */
  steering: {
    ...repair,
    machine: "П-21",
    title: "Течёт насос рулевого управления",
    description: "Насос течёт по валу, руль тяжелеет к концу смены.",
    claim: failed("Насос рулевого управления"),
  },
  /** The maker asks for more. */
  swing: {
    ...repair,
    machine: "Э-02",
    title: "Стучит редуктор поворота",
    description: "Стук при повороте платформы, в масле металлическая стружка.",
    claim: failed("Редуктор поворота", { failedPartNumber: "РП-35" }),
    replacedUnits: [
      {
        removed: "Редуктор поворота РП-35",
        removedSerial: "РП-0417",
        installed: "Редуктор поворота РП-35",
        installedSerial: "РП-0533",
        photoId: null,
      },
    ],
  },
  /** The maker accepted it and owes a part and money. */
  travel: {
    ...repair,
    machine: "Э-14",
    title: "Гидромотор хода не тянет",
    description: "Правая гусеница отстаёт, гидромотор перегревается.",
    status: "CLOSED",
    age: 2600,
    rating: { score: 2, comment: "Ждали запчасть неделю" },
    claim: failed("Гидромотор хода", { failedPartNumber: "ГМ-112", verdict: "ACCEPTED" }),
  },
} satisfies Record<string, SampleRequest>;

/** Repairs of companies that have filed their claims themselves. */
export const OWNERS_REPAIRS = {
  swivelGear: {
    type: "WARRANTY",
    status: "CLOSED",
    machine: "БЛ-201",
    engineer: "engineer@fleet.example.com",
    title: "Гремит редуктор поворота",
    description: "Редуктор гремит под нагрузкой, в масле стружка. Поставлен новый, снятый едет на завод.",
    age: 720,
    claim: failed("Редуктор поворота"),
  },
  boom: {
    type: "WARRANTY",
    status: "CLOSED",
    machine: "ЭП-5",
    engineer: "owner@solo.example.com",
    title: "Задиры на штоке стрелы",
    description: "Шток гидроцилиндра стрелы в задирах, манжеты порваны.",
    age: 936,
    claim: failed("Гидроцилиндр стрелы"),
  },
} satisfies Record<string, SampleRequest>;
