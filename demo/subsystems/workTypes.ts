/*
 * Serves the sample work types as a read-only list, each joined with the permits that the
 * assignment data holds for it.
 */
import type { RequestWorkType } from "@/model/requests/requestDetail";
import { sampleId } from "../sampleId";
import { subsystem } from "../subsystem";

/**
 * The control step repeats the wording of its checklist line exactly; keep the two alike when
 * changing either.
 */
const sample = (): RequestWorkType[] => [
  {
    id: sampleId("workType", 1),
    name: "ТО-500",
    hours: 4,
    version: 2,
    checklist: [
      "Заменить масло и фильтр двигателя",
      "Проверить натяжение гусениц",
      "Смазать шарниры рабочего органа",
    ],
    controlSteps: [],
    parts: [],
  },
  {
    id: sampleId("workType", 2),
    name: "Ремонт гидравлики",
    hours: 6,
    version: 1,
    checklist: [
      "Сбросить давление",
      "Осмотреть рукава высокого давления",
      "Проверить давление под нагрузкой",
    ],
    controlSteps: [
      {
        step: "Проверить давление под нагрузкой",
        kind: "MEASUREMENT",
        tolerance: { min: 300, max: 350, unit: "бар" },
      },
    ],
    parts: [],
  },
];

export const workTypes = subsystem(sample, (routes, world) => {
  // The version is kept out of the answer. Permits are looked up at each call, so later changes to
  // them show; a type without any gets an empty list.
  routes.get("/work-types", (c) =>
    c.json(
      world.workTypes.map(({ version: _, ...work }) => ({
        ...work,
        models: [],
        isActive: true,
        requiredPermits: world.assignment.permits.get(work.id) ?? [],
      })),
    ),
  );
});
