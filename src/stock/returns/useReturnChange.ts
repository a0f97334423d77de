import { type ApiOptions, api } from "@/core/api";
import { messageOf, statusOf } from "@/core/errors";
import { formOf } from "@/core/formOf";
import { tell } from "@/device/dialogs";
import type { FilePart } from "@/device/diskType";
import { removeTemporary } from "@/media/removeTemporary";
import type { SupplierReturnShipment } from "@/model/parts/supplierReturns";
import { type Change, type ChangeOptions, useChange } from "@/ui/useChange";

/** What every change of a shipment shares: a refused one may mean that a colleague was first. */
export const RETURN_CHANGE = {
  refresh: [["stock"]],
  refused: "here",
} satisfies Partial<ChangeOptions<unknown, unknown>>;

/** Sends a change of a lot or of one of its shipments. */
export async function sendLotChange(path: string, options: ApiOptions): Promise<unknown> {
  try {
    return await api(path, options);
  } catch (failure) {
    // The lists are read again now: the card may drop out of one, and what it says of the refusal with it.
    if (statusOf(failure) === 409) await tell("Не сохранено", messageOf(failure, ""));
    throw failure;
  }
}

/** Sends a form about a shipment, with the version that the user saw when he opened it. */
export function useReturnChange(
  path: string,
  { version }: SupplierReturnShipment,
  file: FilePart | null,
  done: () => void,
): Change<Record<string, string>> {
  const change = useChange({
    ...RETURN_CHANGE,
    version,
    send: async ({ fields, file: paper }: ReturnInput, { version: previousVersion, key }) => {
      const form = await formOf({ ...fields, previousVersion }, { file: paper });
      return sendLotChange(path, { form, idempotencyKey: key });
    },
    done: (_, { file: paper }) => {
      void removeTemporary(paper?.uri);
      done();
    },
  });
  return { ...change, run: (fields) => change.run({ fields, file }) };
}

interface ReturnInput {
  fields: Record<string, string>;
  file: FilePart | null;
}
