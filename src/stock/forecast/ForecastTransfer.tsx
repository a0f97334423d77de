/*
 * Draws the form that moves one part from a given warehouse to a chosen one. The caller supplies
 * the source, the part and a first quantity, and owns the change that sends the move, so its state
 * outlives this form. Warehouses and lots are loaded here and turned into choices; the typed
 * values become a transfer with a single line. A target is required, a lot is not.
 */
import { useQuery } from "@tanstack/react-query";
import type { TransferInput } from "@/model/parts/stockBodies";
import { parseDecimal, withComma } from "@/model/text/decimals";
import { Form } from "@/ui/Form";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import type { Change } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { quantityError } from "../quantityError";
import { lotsToMove, partStock, warehouses } from "../queries";
import { lotChoices, targetsFrom } from "./forecastRules";

/**
 * Where a transfer begins. The caller also compares the warehouse and part ids with a finished
 * move, to know whether its form is still the one shown.
 */
export interface TransferStart {
  fromId: string;
  /** The source warehouse's name. */
  from: string;
  partId: string;
  /**
   * Only the first value of the field; the user may type another.
   */
  quantity: number;
}

interface Props {
  start: TransferStart;
  /**
   * Handed in and not created here, so that closing the form does not lose its state.
   */
  move: Change<TransferInput>;
  close(): void;
}

/** Moves a part that a repair lacks to another warehouse. */
export function ForecastTransfer({ start, move, close }: Props) {
  const { fromId, from, partId, quantity } = start;
  // An empty lotId stands for no lot chosen, and an empty toId keeps the form from being sent.
  const form = useForm({ toId: "", lotId: "", quantity: withComma(quantity) });
  const all = useQuery(warehouses());
  const lots = useQuery(lotsToMove(partId));
  // What the warehouses have before the move tells whether it was made.
  useQuery(partStock(partId));
  const targets = targetsFrom(fromId, all.data ?? []);
  // Empty while lots load or after they fail, which hides the choice. The form can still be sent
  // then, without a lot; a failure also brings a retry button.
  const movable = lotChoices(fromId, lots.data ?? []);
  return (
    <Section title="Перемещение">
      <Lines of={[`Из склада «${from}»`]} />
      <Form
        of={form}
        body={({ toId, lotId, quantity: typed }): TransferInput | null => {
          const amount = parseDecimal(typed);
          // Null means there is nothing to send yet: no target, an unreadable quantity, or one
          // that is zero or less.
          if (!toId || amount === null || amount <= 0) return null;
          // Spreading an empty string adds no keys, so lotId is left out altogether when no lot
          // was chosen, and not sent as "".
          return { fromId, toId, lines: [{ partId, quantity: amount, ...(lotId && { lotId }) }] };
        }}
        lacks={({ toId, quantity: typed }) => [!toId && "куда", !typed.trim() && "количество"]}
        change={move}
        save="Переместить"
        cancel={close}
      >
        <Loaded of={all} retryTells retry="Повторить загрузку складов">
          {() =>
            targets.length > 0 ? (
              <FormChoice
                marked
                of={form}
                name="toId"
                label="Куда"
                options={targets.map(({ id, name }) => ({ value: id, label: name }))}
              />
            ) : (
              <Lines of={["Выберите другой действующий склад"]} />
            )
          }
        </Loaded>
        {movable.length > 0 && <FormChoice marked of={form} name="lotId" label="Партия" options={movable} />}
        {lots.isError && (
          <PrimaryButton
            secondary
            title="Повторить загрузку партий"
            busy={lots.isFetching}
            onPress={() => lots.refetch()}
          />
        )}
        <FormField
          of={form}
          name="quantity"
          label="Количество"
          keyboardType="decimal-pad"
          error={(typed) => quantityError(typed.quantity)}
        />
      </Form>
    </Section>
  );
}
