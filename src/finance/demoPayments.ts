import { PLATFORM_OPERATOR } from "./platformOperator";

export const DEMO_PAYMENTS_LABEL = "Демо: вымышленные данные, деньги не двигаются";

/** The nominal account of demo deals. No bank knows it. */
export const DEMO_NOMINAL = {
  name: `${PLATFORM_OPERATOR.name} (ДЕМО)`,
  inn: "0000000000",
  kpp: null,
  bankName: "ДЕМО-БАНК (вымышленный)",
  bik: "000000000",
  account: "40702810000000000000",
  corrAccount: "30101810000000000000",
} as const;
