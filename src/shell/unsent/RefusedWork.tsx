import { useQuery } from "@tanstack/react-query";
import { ScrollView, StyleSheet } from "react-native";
import { useSession } from "@/core/session";
import { LocalImage } from "@/media/LocalImage";
import { plural } from "@/model/text/texts";
import { activeRequests } from "@/requests/queries";
import { WaysOut } from "@/sync/WaysOut";
import { Banner } from "@/ui/Banner";
import { Entries } from "@/ui/Entries";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { radius, spacing } from "@/ui/theme";
import { useRefusedWork } from "./useUnsentWork";

/**
 * All that the server has refused of the user's work, with the ways out. A request that was given to somebody else is
 * on no list of his any more, so its card can't tell him.
 */
export function RefusedWork() {
  const listed = useQuery({ ...activeRequests(false), enabled: false }).data?.items;
  const { count, items } = useRefusedWork(useSession().user?.id, listed);
  if (count === 0) return null;
  return (
    <Banner
      testID="refused-work"
      tone="crit"
      title={`Сервер не принял · ${count}`}
      body={`Прочитайте ${plural(count, "причину", "причины", "причины")} и решите, что делать`}
    >
      <Entries of={items} by={({ key }) => key}>
        {({ testID, lines, photos, ways }) => (
          <Group gap="lg" testID={testID}>
            <Lines of={lines} />
            {photos && <Pictures of={photos} />}
            <WaysOut of={ways} />
          </Group>
        )}
      </Entries>
    </Banner>
  );
}

function Pictures({ of: files }: { of: readonly string[] }) {
  return (
    <ScrollView horizontal contentContainerStyle={styles.row}>
      {files.map((uri) => (
        <LocalImage key={uri} uri={uri} style={styles.thumb} />
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  row: { gap: spacing.sm },
  thumb: { width: 88, height: 66, borderRadius: radius.md },
});
