/*
 * Draws a month's downtime grouped by reason, each group opening to the machines that stood and
 * the hours of each. The rows arrive ready from the caller, and the titles come from the shared
 * text helpers. A machine's line leads to its page, and a request line is added only where the
 * downtime has a request.
 */
import { Text } from "react-native";
import { requestPath } from "@/model/requests/requestLinks";
import { dots } from "@/model/text/texts";
import { Entries } from "@/ui/Entries";
import { Lines } from "@/ui/Lines";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import type { useOneOpen } from "@/ui/useOneOpen";
import { Details } from "../Details";
import type { DowntimeReasonRow } from "./indicatorRecords";
import { hoursText, reasonTitle } from "./indicatorTexts";

interface Props {
  reasons: readonly DowntimeReasonRow[];
  /**
   * Owned by the caller, so the choice outlives this component when it is taken away during
   * loading. Groups are identified by their reason, not by position, which lets the choice fit
   * another month's list.
   */
  opened: ReturnType<typeof useOneOpen>;
}

/** What machines stood for, and which machines those were. */
export function DowntimeReasons({ reasons, opened }: Props) {
  const { text } = useTheme();
  return (
    <Section title="Почему техника простаивает">
      {reasons.length === 0 && <Text style={text.secondary}>За этот месяц простой не зафиксирован.</Text>}
      <Entries of={reasons} by={(row) => row.reason}>
        {(row) => (
          <Details of={[reasonTitle(row)]} id={row.reason} among={opened}>
            {() =>
              row.rows.map(({ id, hours, equipment, request }) => (
                <Lines
                  key={id}
                  of={[
                    { text: hoursText(hours), kind: "secondary" },
                    {
                      text: dots(equipment.inventoryNumber, equipment.model),
                      to: `/equipment/${equipment.id}`,
                    },
                    request && { text: request.number, to: requestPath(request.id) },
                  ]}
                />
              ))
            }
          </Details>
        )}
      </Entries>
    </Section>
  );
}
