import type { SampleRequest } from "./requestSample";

const repair: Pick<SampleRequest, "machine" | "type" | "engineer" | "workTypes"> = {
  machine: "Э-14",
  type: "REPAIR",
  engineer: "engineer2@service.example.com",
  workTypes: ["Ремонт гидравлики", "ТО-500"],
};

/** Repairs that the customer pays for, with works that the machine's maker should cover. */
export const COMMERCIAL_REPAIRS = {
  /** The engineer is at the machine and has marked nothing yet. */
  bucket: {
    ...repair,
    title: "Опускается ковш экскаватора",
    description: "Ковш уходит вниз под нагрузкой, заодно подошёл срок обслуживания.",
    status: "ON_OBJECT",
    due: 60,
    age: 720,
  },
  /** Done and marked: the dispatcher makes a claim of it. */
  stick: {
    ...repair,
    title: "Течёт гидроцилиндр рукояти",
    description: "Шток влажный, масло капает на стрелу. Обслуживание проведено тем же выездом.",
    status: "COMPLETED_BY_ENGINEER",
    age: 730,
  },
  /** The claim went out before the act was there. */
  swivel: {
    ...repair,
    title: "Подтекает центральный коллектор",
    description: "Масло под поворотной платформой, уровень падает за две смены.",
    status: "CLOSED",
    age: 740,
  },
} satisfies Record<string, SampleRequest>;
