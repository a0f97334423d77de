import { at } from "@/core/at";
import { read } from "@/core/read";
import type { RequestDetail } from "@/model/requests/requestDetail";
import type { UnitInstallationCheck, UnitRemovalCheck } from "@/model/requests/unitChecks";
import { unitsText } from "./replacementRules";

/** For `useFormVersion`: what the forms for replaced units send of a request. */
export const unitsIn = ({ updatedAt, replacedUnits = [] }: RequestDetail) => ({
  version: updatedAt,
  sent: unitsText(replacedUnits),
});

export const unitCheckKey = (requestId: string, kind: string) => ["unit-installation", requestId, kind];

/** What other repairs tell of a serial number. Without an answer the user simply goes on. */
const unitCheck = <T>(requestId: string, kind: "INSTALLATION" | "REMOVED", serial: string | null) =>
  read<T>(
    [...unitCheckKey(requestId, kind), serial],
    at("requests", requestId, "repair-record", "unit-installation"),
    { query: { kind, serial }, enabled: serial !== null, retry: false },
  );

export const installationCheck = (requestId: string, serial: string | null) =>
  unitCheck<UnitInstallationCheck>(requestId, "INSTALLATION", serial);
export const removalCheck = (requestId: string, serial: string | null) =>
  unitCheck<UnitRemovalCheck>(requestId, "REMOVED", serial);
