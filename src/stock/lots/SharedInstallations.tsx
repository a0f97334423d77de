/*
 * Lists where a factory lot's parts are installed at other companies, and lets a permitted user
 * ask for a machine to be checked. The caller passes the query result in, and each row shows
 * either the state of its check or the form that requests one. A sent request is recognised by the
 * status that appears in the same list.
 */
import type { UseQueryResult } from "@tanstack/react-query";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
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
import { tooShort } from "@/ui/tooShort";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { sharedInstallations } from "./lotQueries";

interface Props {
  /** The lot's. */
  code: string;
  /**
   * Read by the caller, which also needs to know whether the list is empty.
   */
  of: UseQueryResult<SharedLotInstallation[]>;
  canRequest: boolean;
}

/** Where parts of the factory's lot work in other companies' machines. */
export function SharedInstallations({ code, of: installations, canRequest }: Props) {
  // An empty list draws nothing, not even the section title.
  return (
    <Loaded of={installations} failed={({ message }) => message} retry="Повторить">
      {(rows) =>
        rows.length > 0 && (
          <Section title="Установки по согласию владельца">
            <Entries of={rows} by={(row) => row.stockMoveId}>
              {(row) => (
                <>
                  <Lines of={[installationText(row)]} />
                  <FactoryLotCheck code={code} row={row} canRequest={canRequest} />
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
function FactoryLotCheck({ code, row, canRequest }: Omit<Props, "of"> & { row: SharedLotInstallation }) {
  // An existing check comes first: its status is shown even to those who may not request one, and
  // it takes the place of the button, so a second request isn't offered.
  const { checkStatus, stockMoveId } = row;
  if (checkStatus) return <Lines of={[{ text: STOCK_LOT_CHECK_LABELS[checkStatus], kind: "secondary" }]} />;
  if (!canRequest) return null;
  return (
    <InPlace title="Запросить проверку машины">
      {(close) => <CheckRequest code={code} stockMoveId={stockMoveId} close={close} />}
    </InPlace>
  );
}

interface CheckProps extends Pick<Props, "code"> {
  stockMoveId: string;
  close(): void;
}

/**
 * Asks for a check of one installation, told from the lot's others by `stockMoveId`; `code` serves
 * only to find the list in which the result appears.
 */
function CheckRequest({ code, stockMoveId, close }: CheckProps) {
  const form = useForm({ instructions: "" });
  const ask = useChange({
    // The key comes from `useChange` and travels with the POST, so that a repeated send can be
    // recognised as the same request.
    send: (body: { instructions: string }, { key }) =>
      api(at("stock", "lots", "shared", stockMoveId, "check"), { method: "POST", body, idempotencyKey: key }),
    // The request counts as taken when this very row has a check status. Another row's status
    // proves nothing, as one lot can have several installations.
    taken: () =>
      becomes(sharedInstallations(code), (rows) =>
        rows.some((row) => row.stockMoveId === stockMoveId && !!row.checkStatus),
      ),
    refused: "here",
    done: close,
  });
  return (
    <Form
      of={form}
      body={(typed) => (tooShort(typed.instructions) ? null : typed)}
      lacks={(typed) => [tooShort(typed.instructions, 3, "что проверить")]}
      change={ask}
      save="Отправить владельцу"
      cancel={close}
    >
      <FormField of={form} name="instructions" label="Что проверить" multiline maxLength={500} />
    </Form>
  );
}
