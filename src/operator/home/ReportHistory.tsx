/*
 * Lists the operator's breakdown reports, joining those from the server with those still waiting
 * in the phone's outbox. The joining, order and wording are left to shownReports; here each entry
 * is drawn, and it opens its request if it has one.
 */
import { router } from "expo-router";
import { StyleSheet, Text } from "react-native";
import { useSession } from "@/core/session";
import { requestPath } from "@/model/requests/requestLinks";
import { useWaiting } from "@/sync/useOutbox";
import { Entries } from "@/ui/Entries";
import { Section } from "@/ui/Section";
import { Tap } from "@/ui/Tap";
import { spacing, useTheme } from "@/ui/theme";
import type { OperatorReportItem } from "../operatorRecords";
import { reportOutbox } from "../reportOutbox";
import { shownReports } from "./historyRules";

/** What the operator has told the dispatchers, and what became of it. */
export function ReportHistory({ reports = [] }: { reports: readonly OperatorReportItem[] | undefined }) {
  const { text, tone } = useTheme();
  // Asks for the reports of the signed-in user, as the outbox can hold those of several users of
  // one phone.
  const waiting = useWaiting(reportOutbox, useSession().user?.id);
  const shown = shownReports(reports, waiting);
  // Stands after the hooks, which React needs to run on every render. While the server's list is
  // undefined it counts as empty, so waiting reports show without it.
  if (shown.length === 0) return null;
  return (
    <Section title="Мои сообщения о поломке">
      <Entries of={shown}>
        {({ head, description, status, waits, requestId }) => (
          <Tap
            role={requestId ? "link" : "none"}
            disabled={!requestId}
            onPress={() => requestId && router.push(requestPath(requestId))}
            style={styles.report}
          >
            <Text style={text.caption}>{head}</Text>
            <Text numberOfLines={2} style={text.body}>
              {description}
            </Text>
            <Text style={[text.secondary, waits && tone.warn]}>{status}</Text>
          </Tap>
        )}
      </Entries>
    </Section>
  );
}

const styles = StyleSheet.create({ report: { gap: spacing.xs } });
