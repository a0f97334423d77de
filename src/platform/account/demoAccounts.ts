/*
 * Names the demo modes with their labels and the accounts that belong to them. Viewers and app
 * users are kept apart, and `isDemoViewer` recognises the former by address.
 */
import { type CodeOf, codes } from "@/model/text/codes";

const demoModes = codes({
  FACTORY: "Завод",
  SERVICE_CENTER: "Сервисный центр",
  FLEET_OWNER: "Собственник техники",
  ENGINEER: "Приложение инженера",
  OPERATOR: "Приложение оператора",
});
/** Three demo companies for viewers, then the two demo accounts of the phone app. */
export const DEMO_MODES = demoModes.codes;
export const DEMO_MODE_LABELS = demoModes.labels;
export type DemoMode = CodeOf<typeof DEMO_MODES>;

/**
 * Keyed by the same codes as the first three modes.
 */
export const DEMO_VIEWERS = {
  FACTORY: "factory@demo.example.com",
  SERVICE_CENTER: "service@demo.example.com",
  FLEET_OWNER: "fleet@demo.example.com",
} as const;

export const DEMO_ENGINEER_EMAIL = "engineer@demo.example.com";
export const DEMO_OPERATOR_EMAIL = "operator@demo.example.com";
export const DEMO_APP_USERS = {
  ENGINEER: { email: DEMO_ENGINEER_EMAIL, role: "ENGINEER" },
  OPERATOR: { email: DEMO_OPERATOR_EMAIL, role: "OPERATOR" },
} as const;

export const DEMO_READ_ONLY_MESSAGE =
  "Демо — только просмотр. Чтобы работать со своими данными, зарегистрируйтесь";

/**
 * An exact comparison, so letter case matters. A missing address is no viewer, and neither are the
 * engineer and operator accounts.
 */
export function isDemoViewer(email: string | null | undefined): boolean {
  return Object.values(DEMO_VIEWERS).some((viewer) => viewer === email);
}
