/*
 * Shows one month of a fleet: tiles, downtime reasons, postponed steps and a comparison of
 * branches. The only choice kept is an offset in months back from the current one; the month is
 * worked out from it on each render and goes into every query. Tiles and reasons wait for the
 * month's report, while the two sections below them load on their own. The shift figures are read
 * only with the right to them, and the tiles are told whether that right exists.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Text } from "react-native";
import { useSession } from "@/core/session";
import { can } from "@/model/account/rights";
import { addMonths, monthLabel } from "@/model/time/months";
import { displayTimeZone, toZonedInput } from "@/model/time/timeZones";
import { Choice } from "@/ui/Choice";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Screen } from "@/ui/Screen";
import { SideBySide } from "@/ui/SideBySide";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { useMinute } from "@/ui/useMinute";
import { useOneOpen } from "@/ui/useOneOpen";
import { Tiles } from "../Tiles";
import { DowntimeReasons } from "./DowntimeReasons";
import { FleetBranchComparison } from "./FleetBranchComparison";
import { FleetDeadlineShifts } from "./FleetDeadlineShifts";
import {
  branchComparison,
  deadlineShifts,
  monthReport,
  shiftTimesheet,
  shiftUtilization,
} from "./indicatorQueries";
import { indicatorTiles } from "./indicatorTexts";
import { defaultFleetMonthOffset } from "./reportRules";

/** How a fleet's month went. */
export function FleetIndicatorsScreen() {
  const { user } = useSession();
  // Without a signed-in user this is false, which keeps both shift queries switched off.
  const mayRead = !!user && can(user.role, "shift:read", user.companyMode);
  // The function form computes the starting offset once, on the first render, so later renders
  // cannot pull the user back from a chosen month.
  const [offset, setOffset] = useState<number>(() => defaultFleetMonthOffset());
  // The same reason can be followed through the months.
  const reason = useOneOpen();
  // The first seven characters are the year and month in the display time zone, not the device's.
  // When a new month begins there, the offset stays and the month shown moves along with it.
  const current = toZonedInput(useMinute(), displayTimeZone()).slice(0, 7);
  // With March as the current month, an offset of 0 gives March and 2 gives January.
  const month = addMonths(current, -offset);
  const report = useQuery(monthReport(month));
  const shifts = useQuery(deadlineShifts(month));
  const comparison = useQuery(branchComparison(month));
  const utilization = useQuery({ ...shiftUtilization(month), enabled: mayRead });
  const timesheet = useQuery({ ...shiftTimesheet(month), enabled: mayRead });
  // The shift queries join the refresh list only with the right to read them, because a refetch in
  // TanStack Query runs even when `enabled` is false. The keys with the month make the two lower
  // sections start anew on each change of month and drop what was opened; `reason` lives in this
  // component and stays.
  return (
    <Screen refresh={[report, comparison, shifts, ...(mayRead ? [utilization, timesheet] : [])]}>
      <MonthChoice current={current} offset={offset} choose={setOffset} />
      <Loaded of={report} wait={<Spinner />} failed="Не удалось загрузить — проверьте связь и потяните вниз">
        {(figures) => (
          <>
            <Caption text={figures.partial ? "Месяц идёт — цифры по сегодня." : "Месяц закрыт."} />
            <Tiles
              of={indicatorTiles(figures, {
                mayRead,
                utilization: utilization.data,
                timesheet: timesheet.data,
              })}
            />
            <DowntimeReasons reasons={figures.downtime.reasons ?? []} opened={reason} />
          </>
        )}
      </Loaded>
      <FleetDeadlineShifts key={`shifts ${month}`} month={month} rows={shifts} />
      <FleetBranchComparison key={`branches ${month}`} report={comparison} />
    </Screen>
  );
}

interface MonthChoiceProps {
  current: string;
  /** In months before the current one. */
  offset: number;
  /**
   * Gets the new offset itself, not a step to add to the old one.
   */
  choose(offset: number): void;
}

/** The last two months have tabs of their own; earlier ones are reached step by step. */
function MonthChoice({ current, offset, choose }: MonthChoiceProps) {
  const { text } = useTheme();
  // The previous month comes first, so the two tabs read from left to right in time.
  const tabs = [1, 0].map((value) => ({ value, label: monthLabel(addMonths(current, -value)) }));
  // "Раньше" starts from at least 1, because both tabs are already in view: offsets 0 and 1 go to
  // 2, and 2 goes to 3. "Позже" exists only beyond 1, so it ends at the previous month's tab and
  // cannot go below it. Beyond the tabs neither of them matches the offset, so a heading names the
  // month.
  return (
    <>
      <Choice filters spoken="Месяц" value={offset} options={tabs} onChange={choose} />
      <SideBySide buttons>
        <PrimaryButton secondary title="Раньше" onPress={() => choose(Math.max(offset, 1) + 1)} />
        {offset > 1 && <PrimaryButton secondary title="Позже" onPress={() => choose(offset - 1)} />}
      </SideBySide>
      {offset > 1 && (
        <Text role="heading" style={text.heading}>
          {monthLabel(addMonths(current, -offset))}
        </Text>
      )}
    </>
  );
}

function Caption({ text: caption }: { text: string }) {
  const { text } = useTheme();
  return <Text style={text.secondary}>{caption}</Text>;
}
