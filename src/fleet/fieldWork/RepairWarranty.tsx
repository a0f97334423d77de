/*
 * Shows until when a repair's works and parts are under warranty and lets an editor change both
 * dates. The record's dates become texts for the form, and warrantyBody turns the typed texts back
 * into dates. useEdits stands between the form and the PUT: it is given the body shown at first
 * and a way to read the same body from the field work, and what it finds changed is what gets
 * sent.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { hasKept, holds } from "@/core/taken";
import type { FleetRepairWarranty } from "@/model/fleet/repairWarranty";
import { formatDateInput, readDay } from "@/model/time/dateInput";
import { DateField } from "@/ui/DateField";
import { Form } from "@/ui/Form";
import { InPlace } from "@/ui/InPlace";
import { Lines } from "@/ui/Lines";
import { Section } from "@/ui/Section";
import { useChange } from "@/ui/useChange";
import { useEdits } from "@/ui/useEdits";
import { useForm } from "@/ui/useForm";
import { warrantyBody, warrantyLines } from "./fieldWorkRules";
import { type FleetFieldWork, fieldWorkPath, fleetFieldWork } from "./queries";

interface Props {
  /** The request's. */
  id: string;
  warranty: NonNullable<FleetFieldWork["warranty"]>;
}

/** Until when a repair's works and parts are under warranty. */
export function RepairWarranty({ id, warranty }: Props) {
  const { editable, laborUntil, partsUntil } = warranty;
  // Without dates a reader gets no section at all, while an editor still gets it in order to enter
  // the first one.
  if (!editable && !laborUntil && !partsUntil) return null;
  return (
    <Section title="Гарантия на ремонт">
      <Lines of={warrantyLines(warranty)} />
      {editable && (
        <InPlace title="Указать сроки гарантии">
          {(close) => <WarrantyForm id={id} warranty={warranty} close={close} />}
        </InPlace>
      )}
    </Section>
  );
}

/**
 * An emptied field reads as null, not undefined, so it brings no warning: it is the way to remove
 * a date.
 */
const noDate = (text: string) =>
  readDay(text) === undefined ? "Введите дату в формате ДД.ММ.ГГГГ." : undefined;

/**
 * The reverse of warrantyBody: a missing date becomes the empty text, which is read back as null.
 */
const textsOf = ({ laborUntil, partsUntil }: FleetRepairWarranty) => ({
  labor: laborUntil ? formatDateInput(laborUntil) : "",
  parts: partsUntil ? formatDateInput(partsUntil) : "",
});

function WarrantyForm({ id, warranty, close }: Props & { close(): void }) {
  const form = useForm(textsOf(warranty));
  const edits = useEdits({
    record: fleetFieldWork(id),
    shown: warrantyBody(textsOf(warranty)),
    // The record takes the same way through the texts as the typed values, so that the bodies are
    // alike in form and carry the two dates without editable.
    bodyIn: (work) => work.warranty && warrantyBody(textsOf(work.warranty)),
  });
  const save = useChange({
    // The changes may hold one date without the other; the body of the PUT is the one that
    // edits.send hands to the callback.
    send: (changes: Partial<FleetRepairWarranty>, { user }) =>
      edits.send(changes, (body) =>
        api(fieldWorkPath(id) + at("repair-warranty"), { method: "PUT", body, user }),
      ),
    taken: (changes) => holds(fleetFieldWork(id), (work) => hasKept(work.warranty, changes)),
    refresh: [["requests"]],
    refused: "here",
    done: close,
  });
  return (
    <Form
      of={form}
      body={(typed) => edits.changed(warrantyBody(typed))}
      change={save}
      save="Сохранить гарантию"
      cancel={close}
    >
      <DateField
        of={form}
        name="labor"
        label="Гарантия на работы до"
        warning={({ labor }) => noDate(labor)}
      />
      <DateField
        of={form}
        name="parts"
        label="Гарантия на запчасти до"
        warning={({ parts }) => noDate(parts)}
      />
    </Form>
  );
}
