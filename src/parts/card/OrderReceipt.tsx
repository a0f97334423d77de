/*
 * Books the arrived parts of an order into a chosen warehouse. The outer component waits for the
 * list of warehouses and shows a warning instead of the form when there are none. Inside, the form
 * hands over what came, the warehouse and the request switch are added to it, and the whole goes
 * to one of two endpoints. The answer is put into the query cache first; then the form is started
 * afresh, the photo files are removed and the result is told.
 */
import { useQueryClient } from "@tanstack/react-query";
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { formOf } from "@/core/formOf";
import { photoPart } from "@/core/photoPart";
import { putAnswer } from "@/core/putAnswer";
import { books } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { removeTemporary } from "@/media/removeTemporary";
import type { PartReceiveInput } from "@/model/parts/quoteBodies";
import type { PartQuote } from "@/model/parts/quoteRecords";
import { Loaded } from "@/ui/Loaded";
import { SwitchRow } from "@/ui/SwitchRow";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { partQuote } from "../queries";
import type { OrderProps } from "./OrderButtons";
import { isRequestOpen } from "./orderSteps";
import { ReceiptForm } from "./ReceiptForm";
import { type Came, hasArrived } from "./receiptRules";
import { receiptNews } from "./receiptTexts";
import type { ReceivingWarehouse } from "./useReceivingWarehouse";
import { WarehouseChoice } from "./WarehouseChoice";

interface Props extends OrderProps {
  place: ReceivingWarehouse;
}

/** Takes what came of an order into a warehouse. */
export function OrderReceipt({ place, ...of }: Props) {
  const { text, tone } = useTheme();
  return (
    <Loaded
      of={place.all}
      missing="Не удалось загрузить. Проверьте связь"
      retry="Повторить"
      empty={
        <Text style={[text.secondary, tone.warn]}>
          Складов нет — заведите склад в веб-кабинете, чтобы оприходовать.
        </Text>
      }
    >
      {() => <Receipt place={place} {...of} />}
    </Loaded>
  );
}

type Receiving = Came & Required<Pick<PartReceiveInput, "warehouseId" | "toRequest">>;

function Receipt({ quote, order, place }: Props) {
  const queries = useQueryClient();
  const [straightOn, setStraightOn] = useState(true);
  /** Each receipt has a form of its own. */
  const [receipts, setReceipts] = useState(0);
  const { id, request } = quote;
  // The switch is hidden once the request stops taking parts, but `straightOn` keeps its value,
  // true by default. So the request is checked here again, or a closed one would still be sent
  // with `toRequest` set.
  const toRequest = isRequestOpen(quote) && straightOn;
  const receive = useChange({
    send: async ({ files, discrepancies, ...came }: Receiving, { key }) => {
      // One discrepancy is enough to change both the path and the body. With none, `came` goes as
      // a plain body and the key as `idempotencyKey`; with one or more, a form carries the receipt
      // as JSON text, with the key inside it as `receiptKey`, next to the photos.
      const path = at("part-quotes", id, discrepancies.length > 0 ? "receipt-discrepancies" : "receive");
      const receipt = JSON.stringify({ ...came, receiptKey: key, discrepancies });
      const answer = await api<PartQuote>(
        path,
        discrepancies.length > 0
          ? { form: await formOf({ receipt }, { files: files.map((photo) => photoPart(photo)) }) }
          : { method: "POST", body: came, idempotencyKey: key },
      );
      putAnswer(queries, partQuote(id).queryKey, answer);
      return answer;
    },
    // Yields the present quote only if `hasArrived` finds this receipt by comparing it with the
    // quote before; otherwise undefined.
    taken: (came) =>
      books("receipt", partQuote(id), (now, before) => (hasArrived(came, now, before) ? now : undefined)),
    refresh: [["part-quotes"], ["requests"], ["stock"]],
    done: (answer, came) => {
      // Pressed once more, this form would book the same parts again.
      setReceipts((count) => count + 1);
      for (const { uri } of came.files) void removeTemporary(uri);
      void tell(...receiptNews(answer, came));
    },
  });
  // A new `key` makes React drop the old form with its quantities and photos. The switch keeps its
  // position, since its state lives in this component.
  return (
    <ReceiptForm
      key={receipts}
      quote={quote}
      order={order}
      busy={receive.busy}
      send={(came) => {
        // Without a chosen warehouse the press sends nothing.
        if (place.id) receive.run({ ...came, warehouseId: place.id, toRequest });
      }}
    >
      <WarehouseChoice title="Оприходовать на склад" place={place} />
      {request && isRequestOpen(quote) && (
        <SwitchRow
          label={`Сразу в заявку ${request.number} — в резерв, инженеру «заберите»`}
          value={straightOn}
          onChange={setStraightOn}
        />
      )}
    </ReceiptForm>
  );
}
