/*
 * Lets a user put together an addition to a request, either for signing on this phone or for
 * leaving as it is. The reason and the rows live in stores owned by the form, and the editing
 * fields and the signing view take turns over them. Whichever way is chosen, `submit` turns the
 * stores into one ADDITION step, hands it to the queue, tells the user what happens next and then
 * leaves. The user's role decides whether prices are entered here.
 */
import { usePrefetchQuery } from "@tanstack/react-query";
import { useEffect, useRef, useState } from "react";
import type { ScrollViewInstance } from "react-native";
import { tell } from "@/device/dialogs";
import type { SessionUser } from "@/model/account/sessionUser";
import type { AdditionTerms } from "@/model/requests/additions";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { dots } from "@/model/text/texts";
import { offlineParts, offlineWorkTypes } from "@/stock/offlineCatalogs";
import { newStep } from "@/sync/queuedAction";
import { FormField } from "@/ui/FormField";
import type { FormRows } from "@/ui/formRows";
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Screen } from "@/ui/Screen";
import { SideBySide } from "@/ui/SideBySide";
import { type Change, useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useLeave } from "@/ui/useLeave";
import { useOneOpen } from "@/ui/useOneOpen";
import { useAllRows, useRowKeys, useRows } from "@/ui/useRows";
import { useRule } from "@/ui/useRule";
import { useKeepStep } from "../actionProvider";
import { useOwnSteps } from "../steps/ownItems";
import { AdditionEnd } from "./AdditionEnd";
import { AdditionRowFields } from "./AdditionRowFields";
import { AdditionSignForm } from "./AdditionSignForm";
import {
  type AdditionRow,
  additionBody,
  additionKept,
  additionLines,
  firstRows,
  type Leaving,
  newRow,
  type Pricing,
  rowToPrice,
} from "./additionForm";
import { additionTotals, canSignOnSite } from "./additionRules";
import { ReportedParts } from "./ReportedParts";

interface Props {
  request: RequestDetail;
  terms: AdditionTerms;
  user: SessionUser;
  /** A part of the report whose price is to be agreed. */
  reportPart: string | undefined;
  /** Only as much of it as the price of the exchange does not cover. */
  reconciles: boolean;
}

export function AdditionForm({ request, terms, user, reportPart, reconciles }: Props) {
  // Coming from a reported part the reason is already known and filled in; otherwise the field
  // starts empty.
  const form = useForm({ reason: reportPart ? "Согласование стоимости запчасти" : "" });
  // The steps from useOwnSteps go into the first rows along with the request, so a change in
  // either can give other rows, which the effect below passes on.
  const first = firstRows(request, reportPart, reconciles, useOwnSteps(request.id));
  const rows = useRows(first);
  // The copy of the request on the phone may be older than what has been agreed since.
  useEffect(() => rows.refill(first), [rows, first]);
  // Switches between editing and signing. The stores are created above that switch, so going back
  // to editing finds the reason and the rows as they were.
  const [signing, setSigning] = useState(false);
  // True while the signature is being drawn. Scrolling is off meanwhile, or the stroke of a finger
  // would move the screen.
  const [drawing, setDrawing] = useState(false);
  const scroll = useRef<ScrollViewInstance>(null);

  // The network may be gone by the time he looks for a part or a work.
  usePrefetchQuery(offlineParts(user.id));
  // Prefetching only fills the query cache and returns nothing, so the form neither waits for the
  // catalogs nor renders again when they arrive.
  usePrefetchQuery(offlineWorkTypes(user.id));

  // An engineer describes the work and parts without prices; other roles enter them. The same
  // object goes to the rows, the totals and the signing view, so they agree on both settings.
  const pricing = { entersPrices: user.role !== "ENGINEER", vatRate: terms.vatRate };
  const keep = useKeepStep();
  const leave = useLeave();
  const submit = useChange({
    send: async (leaving: Leaving) => {
      // Read from the stores at the moment of sending, so the latest input goes out without this
      // component following each keystroke.
      const lines = additionLines(rows.get().rows, pricing);
      const body = additionBody(request.id, form.get().reason, lines, leaving);
      // Must come before the message and the leaving: if the queue can't keep the step this
      // rejects, the lines below don't run and the form stays open with its input.
      await keep(newStep("ADDITION", user.id, request, body));
      const total = additionTotals(lines, terms.vatRate)?.total ?? null;
      // Only chooses the wording of the message; by now the step has been kept either way.
      const mayBeSigned = canSignOnSite(total, terms.signLimit);
      await tell(...additionKept(leaving, pricing.entersPrices, mayBeSigned), "Понятно");
      // Runs after the message has been awaited, so the form does not close underneath it.
      leave();
    },
    taken: "onPhone",
    refresh: [["requests"]],
  });

  return (
    <Screen ref={scroll} scrollEnabled={!drawing}>
      <Lines of={[{ text: dots(request.number, terms.customerName), kind: "heading" }]} />
      {signing ? (
        <>
          <Signing form={form} rows={rows} pricing={pricing} submit={submit} onDrawing={setDrawing} />
          <PrimaryButton
            secondary
            title="Вернуться к правке"
            disabled={submit.busy}
            onPress={() => setSigning(false)}
          />
        </>
      ) : (
        <>
          <FormField
            of={form}
            name="reason"
            label="Что вскрылось"
            placeholder="Течёт рукав стрелы — без замены машина встанет"
            multiline
            numberOfLines={3}
          />
          {request.status === "COMPLETED_BY_ENGINEER" && pricing.entersPrices && !reportPart && (
            <ReportedParts parts={request.parts} add={(part) => rows.add(rowToPrice(part))} />
          )}
          <Group gap="lg">
            <Rows rows={rows} request={request} pricing={pricing} />
            <SideBySide>
              <PrimaryButton secondary title="+ Работа" onPress={() => rows.add(newRow("WORK", terms))} />
              <PrimaryButton secondary title="+ Запчасть" onPress={() => rows.add(newRow("PART", terms))} />
            </SideBySide>
          </Group>
          <AdditionEnd
            form={form}
            rows={rows}
            request={request}
            terms={terms}
            pricing={pricing}
            submit={submit}
            sign={() => {
              // Nothing is sent yet: this swaps the fields for the signing view, and the step is
              // created only when a signature comes back.
              setSigning(true);
              // The customer has to see from the beginning what he signs.
              scroll.current?.scrollTo({ y: 0, animated: false });
            }}
          />
        </>
      )}
    </Screen>
  );
}

interface RowsProps {
  rows: FormRows<AdditionRow>;
  request: RequestDetail;
  pricing: Pricing;
}

/**
 * Draws the fields of each row. Part and work searches have separate state, so toggling one kind
 * leaves the other alone.
 */
function Rows({ rows, request: { equipment }, pricing }: RowsProps) {
  const partSearch = useOneOpen();
  const workSearch = useOneOpen();
  // Rows go by their own keys, not by position, so removing one does not hand its fields or its
  // open search to the next.
  return useRowKeys(rows).map((key) => (
    <AdditionRowFields
      key={key}
      row={rows.row(key)}
      machine={`${equipment.manufacturer} ${equipment.model}`}
      pricing={pricing}
      searches={{ PART: partSearch.isOpen(key), WORK: workSearch.isOpen(key) }}
      onSearch={(kind) => (kind === "PART" ? partSearch : workSearch).toggle(key)}
      remove={() => rows.remove(key)}
    />
  ));
}

interface SigningProps {
  form: FormStore<"reason">;
  rows: FormRows<AdditionRow>;
  pricing: Pricing;
  submit: Change<Leaving>;
  /**
   * Reports the start and end of drawing up to the form, which owns the scrolling.
   */
  onDrawing(drawing: boolean): void;
}

/**
 * Shows the customer the reason, lines and total built from the same stores that `submit` reads,
 * so the signature stands under the content that is sent.
 */
function Signing({ form, rows, pricing, submit, onDrawing }: SigningProps) {
  const lines = additionLines(useAllRows(rows), pricing);
  return (
    <>
      <Lines of={["Передайте телефон представителю заказчика"]} />
      <AdditionSignForm
        reason={useRule(form, ({ reason }) => reason.trim())}
        lines={lines}
        total={additionTotals(lines, pricing.vatRate)?.total ?? null}
        sign={{ ...submit, run: (signature) => submit.run({ signature }) }}
        onDrawing={onDrawing}
      />
    </>
  );
}
