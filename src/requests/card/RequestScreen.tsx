/*
 * Loads a request by the id in the route and draws its card, or a message when there is nothing to
 * draw. RequestScreen waits for the session, then for the query, and hands the record to Card.
 * Card merges it with the steps and photos still queued on the phone through cardView, lets
 * cardSections choose the sections and draws the block of each. The action bar below can send the
 * user back up to the arrival section by raising a counter that Card keeps.
 */
import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { StyleSheet, Text, View } from "react-native";
import { statusOf } from "@/core/errors";
import { useSession } from "@/core/session";
import { fleetFieldWork } from "@/fleet/fieldWork/queries";
import type { SessionUser } from "@/model/account/sessionUser";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { requestOpenError } from "@/model/requests/requestLinks";
import { ARRIVAL_SIDES } from "@/model/requests/requestPhotos";
import { LedTo } from "@/ui/LedTo";
import { Lines } from "@/ui/Lines";
import { Screen } from "@/ui/Screen";
import { Spinner } from "@/ui/Spinner";
import { spacing, useTheme } from "@/ui/theme";
import { toTab } from "@/ui/toTab";
import { useMinute } from "@/ui/useMinute";
import { useOpened } from "@/ui/useOpened";
import type { Refreshable } from "@/ui/usePull";
import { isGone } from "../goneRequest";
import { requestDetail } from "../queries";
import { ActionBar } from "../steps/ActionBar";
import { useOwnSteps } from "../steps/ownItems";
import { useQueuedPhotos } from "../uploadProvider";
import { cardSections } from "./cardSections";
import { cardView } from "./cardView";
import { GoneNotice } from "./Notices";
import { SECTION_BLOCKS } from "./sectionBlocks";

/**
 * Half a minute between two fetches, in milliseconds.
 */
const PRIORITY_WINDOW_POLL_MS = 30_000;
/** So many sections fill a phone's screen. They are drawn before the rest, which may take a cheap phone a second. */
const FIRST_SECTIONS = 7;

/** The one place where everybody sees a request: who works on it, who assigns it, who pays for it. */
export function RequestScreen() {
  // approval is optional: a plain link to the card leaves it undefined, and then no section is led
  // to on its account.
  const { id, approval } = useLocalSearchParams<{ id: string; approval?: string }>();
  const { user, ready } = useSession();
  const detail = useQuery({
    ...requestDetail(id),
    enabled: !!user,
    // Judged anew from the latest data: once a fetch brings a record without listing.priority, the
    // function returns false and the polling ends by itself.
    refetchInterval: ({ state }) => (state.data?.listing?.priority ? PRIORITY_WINDOW_POLL_MS : false),
  });
  // Begun with the card: coming late, it would push what stands below it away from the finger.
  useQuery({
    ...fleetFieldWork(id),
    enabled: user?.companyMode === "FLEET_OWNER",
    refetchInterval: false,
    notifyOnChangeProps: [],
  });
  // The promise is dropped on purpose of the type: retry returns nothing, and the outcome arrives
  // through detail.
  const reload = () => void detail.refetch();

  if (!ready || detail.isLoading) return <Spinner />;
  // The test is for data, not for an error. A refetch that fails keeps the last record, so an open
  // card stays on the screen while the network is away.
  if (!user || !detail.data) return <NotOpened error={detail.error} retry={reload} />;
  return <Card record={detail.data} user={user} approval={approval} source={detail} />;
}

interface CardProps {
  record: RequestDetail;
  user: SessionUser;
  /** The section that a link has asked for. */
  approval?: string;
  /** Where the record comes from. */
  source: Refreshable;
}

/**
 * Works with two forms of the request. record is what the server sent, and isGone judges that one;
 * view.request also carries what the queued steps have changed, and the blocks and the action bar
 * get it.
 */
function Card({ record, user, approval, source }: CardProps) {
  const steps = useOwnSteps(record.id);
  const sidePhotos = useQueuedPhotos(record.id, ARRIVAL_SIDES);
  const view = cardView({ record, user, steps, sidePhotos, now: useMinute() });
  /** How often the user has asked for the photos that are missing. */
  const [asked, setAsked] = useState(0);
  const gone = isGone(record);
  // slice with an undefined end keeps the whole list, so all sections appear once useOpened is
  // true; until then the first 7 do. The hook sits in an argument that is evaluated on each
  // render, which keeps the order of hooks stable.
  const sections = cardSections(view).slice(0, useOpened() ? undefined : FIRST_SECTIONS);
  return (
    <View style={styles.screen}>
      <Screen refresh={[source]}>
        {gone && <GoneNotice />}
        {sections.map(({ name, anchor }) => {
          const Block = SECTION_BLOCKS[name];
          // asked starts at 0, so the arrival section is led to only after the action bar has
          // called unblock.
          const isArrival = name === "arrival" && asked > 0;
          // The test for a missing anchor matters: without it a section that has none would equal
          // an absent approval, undefined on both sides, and would be led to.
          if (!isArrival && (!anchor || anchor !== approval)) return <Block key={name} {...view} />;
          // The count is part of the key, so going from "arrival 1" to "arrival 2" mounts a new
          // LedTo and a repeated request takes effect again. The block inside is mounted anew too
          // and loses its local state. A section reached by a link keeps its plain name as the
          // key.
          return (
            <LedTo key={isArrival ? `${name} ${asked}` : name}>
              <Block {...view} />
            </LedTo>
          );
        })}
      </Screen>
      {!gone && (
        <ActionBar
          request={view.request}
          completeBlocked={view.completeBlocked}
          unblock={() => setAsked(asked + 1)}
        />
      )}
    </View>
  );
}

/**
 * Looked up by what requestOpenError returns, so a new result there needs a text here.
 */
const NOT_OPENED = {
  forbidden:
    "Заявка не найдена или недоступна вам: она другой организации или удалена. Проверьте, под какой учётной записью вы вошли.",
  network: "Нет связи — заявка не загрузилась. Повторите, когда появится сеть.",
};

/**
 * Also shown when nothing has failed but there is no user or no record. error is null then, so the
 * general sentence appears and the line for trying again is left out.
 */
function NotOpened({ error, retry }: { error: Error | null; retry(): void }) {
  const { text } = useTheme();
  return (
    <View style={styles.message}>
      <Text role="alert" style={[text.body, styles.centred]}>
        {error ? NOT_OPENED[requestOpenError(statusOf(error))] : "Заявка не найдена или недоступна"}
      </Text>
      <Lines
        across
        of={[
          error && { text: "Повторить", press: retry },
          { text: "К заявкам", press: () => toTab("/(tabs)") },
        ]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  message: { flex: 1, alignItems: "center", justifyContent: "center", gap: spacing.lg, padding: spacing.xl },
  centred: { textAlign: "center" },
});
