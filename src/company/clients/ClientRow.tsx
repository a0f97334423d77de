/*
 * Draws a client as a row that opens his card, with a call button underneath when he has a phone.
 * Name, join date and address make up the text, the last two only if present.
 */
import { openLink } from "@/device/links";
import type { Client } from "@/model/company/clientBodies";
import { telLink } from "@/model/text/phones";
import { formatDate } from "@/model/time/dates";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { RecordRow } from "@/ui/RecordRow";
import { openClient } from "./openClient";

/**
 * The button shows the number but speaks the name, so rows can be told apart by ear. A failure to
 * open the dialler is swallowed and the row stays as it was.
 */
export function ClientRow({ client: { id, name, kalvorJoinedAt, address, phone } }: { client: Client }) {
  return (
    <RecordRow
      aria-label={`Карточка клиента: ${name}`}
      onPress={() => openClient(id)}
      foot={
        !!phone && (
          <PrimaryButton
            secondary
            title={`Позвонить · ${phone}`}
            spoken={`Позвонить: ${name}`}
            onPress={() => openLink(telLink(phone)).catch(() => {})}
          />
        )
      }
    >
      <Lines
        of={[
          name,
          !!kalvorJoinedAt && {
            text: `В КАЛВОР с ${formatDate(kalvorJoinedAt)}`,
            kind: "caption",
            tone: "safe",
          },
          !!address && { text: address, kind: "secondary" },
        ]}
      />
    </RecordRow>
  );
}
