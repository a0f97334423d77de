import type { UseQueryResult } from "@tanstack/react-query";
import { api } from "@/core/api";
import { at } from "@/core/at";
import type { SharedLotInstallation } from "@/model/parts/sharedLots";
import { STOCK_LOT_CHECK_LABELS } from "@/model/parts/stockCodes";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDate } from "@/model/time/dates";
import { Entries } from "@/ui/Entries";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { InPlace } from "@/ui/InPlace";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Section } from "@/ui/Section";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { isReason } from "../isReason";

interface Props {
  of: UseQueryResult<SharedLotInstallation[]>;
  canRequest: boolean;
}

/** Where parts of the factory's lot work in other companies' machines. */
export function SharedInstallations({ of: installations, canRequest }: Props) {
  return (
    <Loaded of={installations} failed={({ message }) => message}>
      {(rows) =>
        rows.length > 0 && (
          <Section title="Установки по согласию владельца">
            <Entries of={rows} by={(row) => row.stockMoveId}>
              {(row) => (
                <>
                  <Lines of={[installationText(row)]} />
                  <FactoryLotCheck row={row} canRequest={canRequest} />
                </>
              )}
            </Entries>
          </Section>
        )
      }
    </Loaded>
  );
}

const installationText = ({
  equipmentLabel,
  article,
  name,
  quantity,
  unit,
  issuedAt,
}: SharedLotInstallation) =>
  dots(equipmentLabel, article, name, `${formatNumber(quantity)} ${unit}`, formatDate(issuedAt));

/** What the owner found on his machine, or the way to ask him to look. */
export function FactoryLotCheck({ row, canRequest }: { row: SharedLotInstallation; canRequest: boolean }) {
  const { checkStatus, stockMoveId } = row;
  if (checkStatus) return <Lines of={[{ text: STOCK_LOT_CHECK_LABELS[checkStatus], kind: "secondary" }]} />;
  if (!canRequest) return null;
  return (
    <InPlace title="Запросить проверку машины">
      {(close) => <CheckRequest stockMoveId={stockMoveId} close={close} />}
    </InPlace>
  );
}

function CheckRequest({ stockMoveId, close }: { stockMoveId: string; close(): void }) {
  const form = useForm({ instructions: "" });
  const ask = useChange({
    send: (body: { instructions: string }, { key }) =>
      api(at("stock", "lots", "shared", stockMoveId, "check"), { method: "POST", body, idempotencyKey: key }),
    // Also after a lost answer: the request may have reached the owner.
    refresh: [["stock", "shared-installations"]],
    refused: "here",
    done: close,
  });
  return (
    <Form
      of={form}
      body={(typed) => (isReason(typed.instructions) ? typed : null)}
      change={ask}
      save="Отправить владельцу"
      cancel={close}
    >
      <FormField of={form} name="instructions" label="Что проверить" multiline maxLength={500} />
    </Form>
  );
}
