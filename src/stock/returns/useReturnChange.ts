import { api } from "@/core/api";
import { formOf } from "@/core/formOf";
import type { FilePart } from "@/device/diskType";
import type { SupplierReturnShipment } from "@/model/parts/supplierReturns";
import { type ChangeOptions, useChange } from "@/ui/useChange";

/** What every change of a shipment shares: a refused one may mean that a colleague was first. */
export const RETURN_CHANGE = {
  refresh: [["stock"]],
  refused: "here",
} satisfies Partial<ChangeOptions<unknown, unknown>>;

/** Sends a form about a shipment, with the version that the user saw when he opened it. */
export const useReturnChange = (
  path: string,
  { version }: SupplierReturnShipment,
  file: FilePart | null,
  done: () => void,
) =>
  useChange({
    ...RETURN_CHANGE,
    version,
    send: async (fields: Record<string, string>, { version: previousVersion }) =>
      api(path, { form: await formOf({ ...fields, previousVersion }, { file }) }),
    done,
  });
