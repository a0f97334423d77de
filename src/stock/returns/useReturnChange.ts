/*
 * Sends changes of a supplier shipment and tells whether one has already reached it. The shared
 * options carry the version, the arrival check and what to refresh; useReturnChange adds the
 * request and the clean-up.
 */
import { api } from "@/core/api";
import { formOf } from "@/core/formOf";
import type { FilePart } from "@/device/diskType";
import { removeTemporary } from "@/media/removeTemporary";
import type { SupplierReturnShipment } from "@/model/parts/supplierReturns";
import { type Change, useChange } from "@/ui/useChange";
import { useLotTaken } from "../lots/shownLots";
import { isChangedSo, shipmentIn } from "./returnRules";

/** What every change of a shipment shares. `version`: the one that the user saw when he opened the form. */
export function useShipmentOptions({ operationId, version }: SupplierReturnShipment) {
  const takenSo = useLotTaken();
  return {
    version,
    // The sent fields must include their action, which tells isChangedSo where to look.
    taken: (sent: Readonly<Record<string, string>>) =>
      takenSo({
        id: operationId,
        find: (lots) => shipmentIn(lots, operationId),
        shows: (now, before) => isChangedSo(now, before, sent),
        adds: sent.action === "INSTALLMENT",
      }),
    refresh: [["stock"]],
    refused: "here",
  } as const;
}

/** Sends a form about a shipment. */
export function useReturnChange(
  path: string,
  shipment: SupplierReturnShipment,
  file: FilePart | null,
  done: () => void,
): Change<Record<string, string>> {
  // The shared check takes bare fields, while useChange hands over the whole input, so it is taken
  // out and wrapped below.
  const { taken, ...options } = useShipmentOptions(shipment);
  const change = useChange({
    ...options,
    send: async ({ fields, file: paper }: ReturnInput, { version: previousVersion, key }) => {
      const form = await formOf({ ...fields, previousVersion }, { file: paper });
      return api(path, { form, idempotencyKey: key });
    },
    taken: ({ fields }) => taken(fields),
    // The temporary file is removed once the change is done, not before, so a repeated send still
    // has it. The removal isn't awaited and doesn't delay closing the form.
    done: (_, { file: paper }) => {
      void removeTemporary(paper?.uri);
      done();
    },
  });
  return { ...change, run: (fields) => change.run({ path, fields, file }) };
}

interface ReturnInput {
  /** Two shipments may be told the same. */
  path: string;
  fields: Record<string, string>;
  file: FilePart | null;
}
