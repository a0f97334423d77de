import type { VehicleStockRow } from "@/model/parts/stockRecords";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import type { FormStore } from "@/ui/formStore";
import { Lines } from "@/ui/Lines";
import { QuantityInput } from "@/ui/QuantityInput";
import { RecordRow } from "@/ui/RecordRow";
import { leftText } from "./vanRules";

interface Props {
  row: VehicleStockRow;
  /** The user has more than one van. */
  named: boolean;
  /** Where the quantities of a refill are typed; nothing while none is asked for. */
  form: FormStore | null;
}

/** A part in the van: what is left of it, or how much to bring. */
export function VanRow({ row, named, form }: Props) {
  const { part, warehouse, available, reserved } = row;
  const source = dots(part.article, named && warehouse.name);
  return (
    <RecordRow>
      {form ? (
        <QuantityInput
          of={form}
          name={part.id}
          label={`Сколько привезти: ${part.name}`}
          placeholder={part.unit}
        >
          <Lines of={[part.name, { text: source, kind: "caption" }]} />
        </QuantityInput>
      ) : (
        <Lines
          of={[
            { text: part.name, value: { text: leftText(row), tone: available <= 0 ? "crit" : undefined } },
            {
              text: source,
              kind: "caption",
              value: reserved > 0 && `ещё ${formatNumber(reserved)} под заявки`,
            },
          ]}
        />
      )}
    </RecordRow>
  );
}
