import { router } from "expo-router";
import { StyleSheet, Text } from "react-native";
import { requestPath } from "@/model/requests/requestLinks";
import { Entries } from "@/ui/Entries";
import { Section } from "@/ui/Section";
import { Tap } from "@/ui/Tap";
import { spacing, useTheme } from "@/ui/theme";
import type { OperatorReportItem } from "../operatorRecords";
import { reportHead, reportStatus } from "./historyRules";

/** What the operator has told the dispatchers, and what became of it. */
export function ReportHistory({ reports = [] }: { reports: readonly OperatorReportItem[] | undefined }) {
  if (reports.length === 0) return null;
  return (
    <Section title="Мои сообщения о поломке">
      <Entries of={reports.slice(0, 10)}>{(report) => <Report of={report} />}</Entries>
    </Section>
  );
}

function Report({ of: report }: { of: OperatorReportItem }) {
  const { text, tone } = useTheme();
  const { request, status, description } = report;
  return (
    <Tap
      role={request ? "link" : "none"}
      disabled={!request}
      onPress={() => request && router.push(requestPath(request.id))}
      style={styles.report}
    >
      <Text style={text.caption}>{reportHead(report)}</Text>
      <Text numberOfLines={2} style={text.body}>
        {description}
      </Text>
      <Text style={[text.secondary, status === "NEW" && tone.warn]}>{reportStatus(report)}</Text>
    </Tap>
  );
}

const styles = StyleSheet.create({ report: { gap: spacing.xs } });
