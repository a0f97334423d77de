/*
 * Draws the handover block of a request's card from one summary that repairHandover derives from
 * the request. The labelled rows, the report and the next step read fields of that summary, while
 * acquaintance turns the whole of it into the text of one row.
 */
import { Text } from "react-native";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import { Group } from "@/ui/Group";
import { Row } from "@/ui/Row";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { acquaintance, repairHandover } from "./handoverRules";

/** Where the works stand that a colleague has begun. */
export function RepairHandover({ request }: { request: RequestDetail }) {
  const { text } = useTheme();
  const summary = repairHandover(request);
  // No summary means no section at all, not even its title.
  if (!summary) return null;
  // Below, hours is compared with null because 0 is a reading that has to show. A plain truth test
  // would put a bare 0 among the rows, and React Native refuses text outside a Text.
  const { assignedTo, assignedAt, workPhotos, hours, parts, report, step } = summary;
  return (
    <Section title="Передача ремонта">
      <Group gap="sm">
        <Row label="Назначен" value={dots(assignedTo, formatDateTime(assignedAt))} />
        <Row label="Ознакомление" value={acquaintance(summary)} />
        <Row label="Фото инженера" value={formatNumber(workPhotos)} />
        {hours !== null && <Row label="Моточасы" value={formatNumber(hours)} />}
        {parts && <Row label="Ждём запчасти" value={parts} />}
      </Group>
      {report && <Text style={text.body}>{report}</Text>}
      <Group>
        <Text style={text.label}>С чего продолжить</Text>
        <Text style={text.body}>{step}</Text>
      </Group>
    </Section>
  );
}
