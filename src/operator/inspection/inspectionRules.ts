import { REPORT_LENGTH } from "@/model/operator/reportLimits";
import { codes } from "@/model/text/codes";

const checks = codes({
  FLUIDS: "Масло и охлаждающая жидкость — уровень в норме",
  LEAKS: "Нет подтёков масла, топлива, гидравлики",
  RUNNING: "Шины или гусеницы, ходовая — без повреждений",
  BRAKES: "Тормоза и рулевое — работают",
  LIGHTS: "Свет, звуковой сигнал, маячок",
  PANEL: "Приборы — без ошибок и предупреждений",
  SAFETY: "Ремень, огнетушитель, аптечка, зеркала",
});
export type InspectionCode = (typeof checks.codes)[number];

/** What an operator looks at before his shift, in this order. */
export const INSPECTION_ITEMS = checks.codes.map((code) => ({ code, label: checks.labels[code] }));
export const INSPECTION_LABELS = checks.labels;

export interface InspectionAnswer {
  code: InspectionCode;
  ok: boolean;
  /** Only of what is not in order. */
  note?: string;
}

export interface PreShiftInspection {
  id: string;
  createdAt: string;
  operator: string | null;
  /** How many things were not in order. */
  issues: number;
  items: InspectionAnswer[];
}

/** Without the state in which the thing should be. */
export const shortLabel = (code: InspectionCode) => INSPECTION_LABELS[code].split(" — ")[0];

const failedOf = (answers: readonly InspectionAnswer[]) => answers.filter(({ ok }) => !ok);

/** "Приборы: горит лампа масла" for each thing that is not in order. */
export const remarks = (answers: readonly InspectionAnswer[]): string[] =>
  failedOf(answers).map(({ code, note }) => `${shortLabel(code)}: ${note}`);

/** What an inspection tells the dispatchers when it goes as a breakdown report. */
export function inspectionReportText(answers: readonly InspectionAnswer[]): string {
  const failed = failedOf(answers).map(({ code, note }) => `${shortLabel(code)} — ${note}`);
  return `Осмотр перед сменой: ${failed.join("; ")}`.slice(0, REPORT_LENGTH.max);
}
