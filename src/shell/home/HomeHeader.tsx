/*
 * Puts together what stands above the requests on the home screen. homeRuns decides from the user
 * and isWhole which entries there are and in what order; this code only turns them into elements.
 * An entry is either a named block, looked up in blocks, or a plain button that opens a route.
 * Runs marked as buttons are laid side by side, the others are placed as they come. The children
 * come last, next to the list that they control.
 */
import { router } from "expo-router";
import { Fragment, type ReactNode } from "react";
import { StyleSheet, Text, View } from "react-native";
import { OnboardingCard } from "@/company/onboarding/OnboardingCard";
import { useSession } from "@/core/session";
import { BankSync } from "@/finance/bank/BankSync";
import { NominalTrial } from "@/finance/NominalTrial";
import { RepeatRepairReport } from "@/finance/repeats/RepeatRepairReport";
import { AcceptanceLink } from "@/requests/acceptance/AcceptanceLink";
import { IntakesButton } from "@/requests/intakes/IntakesButton";
import { SearchEntry } from "@/requests/search/SearchEntry";
import { FollowUpVisits } from "@/requests/visits/FollowUpVisits";
import { OverdueVisitReplies } from "@/requests/visits/OverdueVisitReplies";
import { EngineerTips } from "@/staff/EngineerTips";
import { OutdatedStaffBanner } from "@/staff/people/OutdatedStaffBanner";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { spacing, useTheme } from "@/ui/theme";
import { useMinute } from "@/ui/useMinute";
import { WarrantyInbox } from "@/warranty/repeat/WarrantyInbox";
import { NotifyStaleBanner } from "../notifications/NotifyStaleBanner";
import { OutboxBanner } from "../unsent/OutboxBanner";
import { RefusedWork } from "../unsent/RefusedWork";
import { UpdateBanner } from "../update/UpdateBanner";
import { DemoCompanyNote, DemoNote } from "./DemoNotes";
import { Figures } from "./Figures";
import { homeRuns } from "./homeEntries";
import { greeting } from "./homeRules";
import type { WholeHome } from "./useWholeHome";

interface Props extends WholeHome {
  /** The button that narrows the list to unopened assignments. */
  unseen: ReactNode;
  /** What chooses the requests below. */
  children: ReactNode;
}

export function HomeHeader({ isWhole, toggle, unseen, children }: Props) {
  const { user } = useSession();
  // Called for the blocks that he has: the others' code is not even loaded.
  const blocks = {
    // Without a user this gives null, which is skipped below.
    tips: () => user && <EngineerTips userId={user.id} />,
    demoNote: () => <DemoNote />,
    demoCompanyNote: () => <DemoCompanyNote />,
    refused: () => <RefusedWork />,
    outbox: () => <OutboxBanner />,
    bankSync: () => <BankSync />,
    notifyStale: () => <NotifyStaleBanner />,
    update: () => <UpdateBanner />,
    welcome: () => <Welcome />,
    figures: () => <Figures />,
    search: () => <SearchEntry />,
    // Comes in from the parent and may be undefined, which leaves its place empty.
    unseen: () => unseen,
    warrantyInbox: () => <WarrantyInbox />,
    overdueVisits: () => <OverdueVisitReplies />,
    repeatRepairs: () => <RepeatRepairReport />,
    nominalTrial: () => <NominalTrial />,
    onboarding: () => <OnboardingCard />,
    ownVisits: () => <FollowUpVisits />,
    outdatedStaff: () => <OutdatedStaffBanner />,
    acceptance: () => <AcceptanceLink />,
    intakes: () => <IntakesButton />,
    // isWhole sets both this title and what homeRuns returns, so the two stay in step.
    more: () => (
      <PrimaryButton secondary title={isWhole ? "Свернуть разделы" : "Ещё разделы"} onPress={toggle} />
    ),
  };
  return (
    <>
      {homeRuns(user, isWhole).map(({ buttons, entries }) => {
        const shown = entries.map((entry) => {
          if ("block" in entry) {
            const block = blocks[entry.block]();
            // The key is the block's name, so within its run a block keeps its state when entries
            // around it come or go. It follows that a run can't hold the same block twice.
            return block && <Fragment key={entry.block}>{block}</Fragment>;
          }
          return (
            <PrimaryButton
              key={entry.title}
              secondary={!entry.main}
              title={entry.title}
              onPress={() => router.push(entry.to)}
            />
          );
        });
        // A row of buttons has no name, so its last entry serves as its key: the row survives a
        // button added before the last, while a new last button remounts it. An empty run has no
        // last entry and so no key.
        const last = entries.at(-1);
        return buttons ? (
          <SideBySide buttons="dense" key={last && ("block" in last ? last.block : last.title)}>
            {shown}
          </SideBySide>
        ) : (
          shown
        );
      })}
      {children}
    </>
  );
}

export function Welcome() {
  const { colors, text } = useTheme();
  const { user } = useSession();
  // useMinute redraws this block, so the greeting can change with the time of day while the screen
  // stays open.
  return (
    <View style={styles.welcome}>
      <Text style={[text.label, { color: colors.blazeText }]}>{greeting(useMinute())}</Text>
      <Text role="heading" style={text.title}>
        {user?.fullName}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  welcome: { gap: spacing.xs },
});
