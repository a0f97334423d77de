import { Group } from "@/ui/Group";
import { Row } from "@/ui/Row";
import { Section } from "@/ui/Section";
import type { RequestPayment } from "./paymentRecords";
import { type PaymentRow, paymentRows } from "./paymentRows";

/** What the deal costs through the platform, and when it is paid and paid out. */
export function PaymentStatus({ payment }: { payment: RequestPayment }) {
  return (
    <Section title="Оплата через КАЛВОР">
      <PaymentRows of={paymentRows(payment)} />
    </Section>
  );
}

export function PaymentRows({ of: rows }: { of: readonly PaymentRow[] }) {
  return (
    <Group gap="sm">
      {rows.map(({ label, value }, place) => (
        // Rows have no identity of their own: their order is what the rules give.
        // biome-ignore lint/suspicious/noArrayIndexKey: see above
        <Row key={place} label={label} value={value} />
      ))}
    </Group>
  );
}
