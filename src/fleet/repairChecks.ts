import type { Instant } from "@/model/time/timeZones";

/** What an operator looks at after a repair. */
export interface RepairCheckStep {
  id: string;
  label: string;
}

interface CheckList {
  /** Of the repaired fault, in lower case. */
  of: RegExp;
  steps: readonly RepairCheckStep[];
}

/** The first that fits counts. */
const CHECK_LISTS: readonly CheckList[] = [
  {
    of: /гидравл|гидроцилиндр|гидронасос/,
    steps: [
      { id: "leak", label: "Проверить, нет ли подтекания" },
      { id: "movement", label: "Проверить движение рабочего органа" },
      { id: "load", label: "Проверить работу под обычной нагрузкой" },
    ],
  },
  {
    of: /двигател|мотор|дизел/,
    steps: [
      { id: "start", label: "Проверить запуск и стабильность работы двигателя" },
      { id: "indicators", label: "Проверить предупреждения на панели" },
      { id: "noise", label: "Проверить, нет ли посторонних звуков или вибрации" },
    ],
  },
  {
    of: /трансмисс|коробк|редуктор|сцеплен/,
    steps: [
      { id: "drive", label: "Проверить штатное начало движения и переключение" },
      { id: "noise", label: "Проверить, нет ли рывков и постороннего шума" },
    ],
  },
  {
    of: /электр|проводк|стартер|аккумулятор|генератор/,
    steps: [
      { id: "function", label: "Проверить работу восстановленной функции" },
      { id: "indicators", label: "Проверить, исчезли ли связанные предупреждения на панели" },
    ],
  },
  {
    of: /^/,
    steps: [
      { id: "symptom", label: "Проверить, исчез ли первоначальный симптом" },
      { id: "working", label: "Проверить работу отремонтированного узла в штатном режиме" },
    ],
  },
];

/** The steps that suit the description of the repaired fault. */
export function repairCheckSteps(text?: string | null): readonly RepairCheckStep[] {
  const fault = (text ?? "").toLowerCase();
  return CHECK_LISTS.find(({ of }) => of.test(fault))?.steps ?? [];
}

const REPAIR_CHECK_HOURS = 24;

/** When the check is to be answered, counted from the later of two instants. */
export function repairCheckDeadline(first: Instant, second: Instant): Date {
  const from = Math.max(new Date(first).getTime(), new Date(second).getTime());
  return new Date(from + REPAIR_CHECK_HOURS * 3_600_000);
}
