/*
 * Draws a machine's repair readings as one block per control step. The repairs are first regrouped
 * into series, each with its unit, its rows and a common min and max. A row shows its date,
 * number, tolerance and readings, and a dot on a thin track places the reading after repair.
 * Without any series the section is left out.
 */
import { StyleSheet, Text, View } from "react-native";
import {
  type MeasurementRow,
  type RepairMeasurement,
  repairMeasurementPosition,
  repairMeasurementSeries,
} from "@/model/requests/repairMeasurements";
import { toleranceText } from "@/model/requests/tolerances";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDate } from "@/model/time/dates";
import { Entries } from "@/ui/Entries";
import { Section } from "@/ui/Section";
import { spacing, useTheme } from "@/ui/theme";

interface Props {
  entries: readonly { number: string; measurements?: readonly RepairMeasurement[] }[];
}

/** The readings of each control step from repair to repair, so that drift can be seen. */
export function EquipmentMeasurements({ entries }: Props) {
  const { text } = useTheme();
  const series = repairMeasurementSeries(entries);
  if (series.length === 0) return null;
  // A bar appears only when the step has at least two rows to compare and this row has a reading
  // after repair. Its scale is the series' min and max, so the dots of different repairs can be
  // compared.
  return (
    <Section title="Замеры при ремонте">
      <Entries of={series} by={({ key }) => key}>
        {({ step, unit, rows, min, max }) => (
          <>
            <Text style={text.label}>{dots(step, unit)}</Text>
            {rows.map((row) => (
              <View key={`${row.number} ${row.repairedAt}`}>
                <Text style={text.secondary}>
                  {dots(formatDate(row.repairedAt), row.number, `Допуск ${toleranceText(row.tolerance)}`)}
                </Text>
                <Text style={text.body}>{readings(row)}</Text>
                {rows.length > 1 && row.after !== null && (
                  <PositionBar percent={repairMeasurementPosition(row.after, min, max)} />
                )}
              </View>
            ))}
          </>
        )}
      </Entries>
    </Section>
  );
}

/**
 * A missing value gets no remark, even when it is flagged as outside.
 */
const reading = (name: string, value: number | null, outside: boolean) =>
  `${name} ${formatNumber(value)}${outside && value !== null ? " (вне допуска)" : ""}`;

const readings = ({ before, beforeOutside, after, afterOutside }: MeasurementRow) =>
  dots(reading("До", before, beforeOutside), reading("После", after, afterOutside));

function PositionBar({ percent }: { percent: number }) {
  const { colors } = useTheme();
  return (
    <View style={[styles.track, { backgroundColor: colors.plate }]}>
      <View style={[styles.dot, { left: `${percent}%`, backgroundColor: colors.blaze }]} />
    </View>
  );
}

const DOT = 10;

/**
 * The dot is centred on its point: top is 1 - 5 = -4, so its middle lies at 1, half the track's
 * height of 2. The left margin of -5 does the same sideways, and the track's side margins of 5
 * make room for the dot at 0% and 100%.
 */
const styles = StyleSheet.create({
  track: { height: 2, marginHorizontal: DOT / 2, marginVertical: spacing.sm },
  dot: {
    position: "absolute",
    top: 1 - DOT / 2,
    width: DOT,
    height: DOT,
    marginLeft: -DOT / 2,
    borderRadius: DOT / 2,
  },
});
