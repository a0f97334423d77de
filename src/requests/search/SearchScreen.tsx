/*
 * Turns typed text into a delayed search over the sections the user may read. The field's text is
 * one state and the term, its trimmed copy, follows after a pause; results mount only while
 * isSearching finds the two equal. Each section then has its own query, so hits appear as the
 * answers arrive, and a spinner or a closing line accounts for the rest.
 */
import { useQueries } from "@tanstack/react-query";
import { router } from "expo-router";
import { useEffect, useState } from "react";
import { StyleSheet, Text, TextInput, View } from "react-native";
import { useSession } from "@/core/session";
import type { SessionUser } from "@/model/account/sessionUser";
import { Group } from "@/ui/Group";
import { Screen } from "@/ui/Screen";
import { Section } from "@/ui/Section";
import { Spinner } from "@/ui/Spinner";
import { Tap } from "@/ui/Tap";
import { inputStyle, spacing, TAP_SIZE, useTheme } from "@/ui/theme";
import { type Hit, isSearching, searchSections } from "./searchSections";

const PAUSE_MS = 350;

/**
 * Search is a component of its own so that its hooks run only once there is a user to search for.
 */
export function SearchScreen() {
  const { user } = useSession();
  return user && <Search user={user} />;
}

/** Finds a request, or what belongs to one, by whatever the caller knows of it. */
function Search({ user }: { user: SessionUser }) {
  const { colors } = useTheme();
  const [typed, setTyped] = useState("");
  const [term, setTerm] = useState("");
  useEffect(() => {
    // Each keystroke clears the timer of the one before, so the term changes only after 350 ms
    // without typing. The cleanup also stops the timer when the screen closes.
    const pause = setTimeout(() => setTerm(typed.trim()), PAUSE_MS);
    return () => clearTimeout(pause);
  }, [typed]);
  return (
    <Screen>
      <TextInput
        accessibilityLabel="Что найти"
        placeholder="Заявка, акт, госномер, VIN или артикул"
        placeholderTextColor={colors.placeholder}
        value={typed}
        onChangeText={setTyped}
        maxLength={100}
        autoFocus
        autoCorrect={false}
        returnKeyType="search"
        style={inputStyle(colors)}
      />
      {isSearching(term, typed) && <Found term={term} user={user} />}
    </Screen>
  );
}

function Found({ term, user }: { term: string; user: SessionUser }) {
  const { text } = useTheme();
  const sections = searchSections(user);
  // The answers come in the order of the sections, which lets the index below pair an answer with
  // the hits of its own section.
  const answers = useQueries({ queries: sections.map((section) => section.found(term)) });
  const shown = sections.flatMap(({ title, hits }, index) => {
    const answer = answers[index]?.data;
    const found = answer === undefined ? [] : hits(answer);
    return found.length > 0 ? [{ title, found }] : [];
  });
  // True only for a first read that has no data yet: refreshing a term already in the cache brings
  // no spinner.
  const waits = answers.some(({ isLoading }) => isLoading);
  // A failure takes precedence over the line that nothing was found: as long as one section has
  // not answered, that can't be said.
  const failed = answers.some(({ isError }) => isError);
  return (
    <View aria-live="polite" style={styles.found}>
      {shown.map(({ title, found }) => (
        <Section key={title} title={title}>
          <Group>
            {found.map((hit) => (
              <HitLink key={hit.id} {...hit} />
            ))}
          </Group>
        </Section>
      ))}
      {waits && <Spinner />}
      {(failed || (!waits && shown.length === 0)) && (
        <Text style={text.secondary}>
          {failed ? "Часть разделов не ответила. Проверьте связь." : `Ничего не найдено по «${term}»`}
        </Text>
      )}
    </View>
  );
}

function HitLink({ title, note, to }: Hit) {
  const { colors, text } = useTheme();
  return (
    <Tap role="link" onPress={() => router.push(to)} style={styles.hit}>
      <Text style={[text.body, { color: colors.blazeText }]}>{title}</Text>
      {!!note && <Text style={text.caption}>{note}</Text>}
    </Tap>
  );
}

const styles = StyleSheet.create({
  hit: { minHeight: TAP_SIZE, justifyContent: "center", paddingVertical: spacing.xs },
  found: { gap: spacing.lg },
});
