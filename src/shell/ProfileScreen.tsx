/*
 * Puts together the signed-in user's own page: who he is, links, absences, documents,
 * notifications, sessions, theme, help and sign-out. The user comes from the session, and his role
 * and company mode decide which sections are drawn. Most sections get only his id or nothing at
 * all and look after their own data. The helpers at the end draw rows of links, the count of
 * feedback still waiting, and the sign-out button.
 */
import { router, useNavigation } from "expo-router";
import { Text } from "react-native";
import { openHelp } from "@/company/openHelp";
import { profileLinks } from "@/company/profileLinks";
import { SessionsSection } from "@/company/SessionsSection";
import { useSession } from "@/core/session";
import { ROLE_LABELS } from "@/model/company/companies";
import { AbsencesSection } from "@/staff/absences/AbsencesSection";
import { StaffDocumentsSection } from "@/staff/documents/StaffDocumentsSection";
import { useWaiting } from "@/sync/useOutbox";
import { ChangeButton } from "@/ui/ChangeButton";
import { Choice } from "@/ui/Choice";
import { Group } from "@/ui/Group";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Screen } from "@/ui/Screen";
import { Section } from "@/ui/Section";
import { SideBySide } from "@/ui/SideBySide";
import { THEME_OPTIONS, useTheme } from "@/ui/theme";
import { feedbackOutbox } from "./feedback/feedbackOutbox";
import { NotificationDelivery } from "./notifications/NotificationDelivery";
import { NotificationSettingsSection } from "./notifications/NotificationSettingsSection";
import { RemovalBanner } from "./unsent/RemovalBanner";
import { askBeforeSignOut } from "./unsent/useUnsentWork";
import { useAvailableUpdate } from "./update/UpdateCheck";

/**
 * Built once at load. The system option gets a longer spoken text in a copy, so the shared
 * THEME_OPTIONS stay as they are.
 */
const themes = THEME_OPTIONS.map((option) =>
  option.value === "system" ? { ...option, spoken: "Как в системе" } : option,
);

export function ProfileScreen() {
  const { text, preference, setPreference } = useTheme();
  const { user } = useSession();
  // Its isFocused is handed to openHelp uncalled, so that the answer is the one at the moment of
  // asking and not the one of this draw.
  const navigation = useNavigation();
  const { needsRemoval } = useAvailableUpdate();
  // At sign-out the user can vanish while this screen is still mounted. The return stands below
  // the hooks, because React needs them called in the same order on each draw.
  if (!user) return null;
  // One call gives three lists, drawn at three places: own, partners and company. Of the roles, an
  // ENGINEER gets the absences with the right to request and an OWNER with the right to edit;
  // others do not see that section.
  const links = profileLinks(user);
  return (
    <Screen>
      {/* The offer of such a version says that what is unsent can be seen here. */}
      {needsRemoval && <RemovalBanner />}
      <Section title="Пользователь">
        <Group>
          <Text style={text.heading}>{user.fullName}</Text>
          <Text style={text.body}>{ROLE_LABELS[user.role]}</Text>
          <Text style={text.mono}>{user.email}</Text>
        </Group>
      </Section>
      <Links of={links.own} />
      {(user.role === "ENGINEER" || user.role === "OWNER") && (
        <AbsencesSection
          userId={user.id}
          own
          editable={user.role === "OWNER"}
          request={user.role === "ENGINEER"}
        />
      )}
      {user.companyMode === "FLEET_OWNER" && <StaffDocumentsSection userId={user.id} own editable={false} />}
      <Links of={links.partners} />
      <NotificationSettingsSection />
      <SessionsSection />
      <Choice label="Тема оформления" value={preference} options={themes} onChange={setPreference} />
      <Links of={links.company} />
      <FeedbackLink userId={user.id} />
      <NotificationDelivery />
      <SideBySide buttons>
        <ChangeButton
          secondary
          title="Справка"
          send={() => openHelp(user, navigation.isFocused)}
          taken="onPhone"
        />
        <PrimaryButton secondary title="Сменить пароль" onPress={() => router.push("/change-password")} />
        <SignOutButton userId={user.id} />
      </SideBySide>
    </Screen>
  );
}

/**
 * Draws one list of links as a row of buttons. The title serves as the key, so titles within a
 * list have to differ.
 */
function Links({ of: links }: { of: ReturnType<typeof profileLinks>["own"] }) {
  return (
    <SideBySide buttons>
      {links.map(({ title, to }) => (
        <PrimaryButton key={title} secondary title={title} onPress={() => router.push(to)} />
      ))}
    </SideBySide>
  );
}

function FeedbackLink({ userId }: { userId: string }) {
  const { text } = useTheme();
  // Counts this user's entries in the feedback outbox. The comparison with 0 below matters: a bare
  // number before && would be drawn as a 0 outside a Text, which React Native refuses.
  const waiting = useWaiting(feedbackOutbox, userId).length;
  return (
    <>
      <PrimaryButton secondary title="Сообщения о проблемах" onPress={() => router.push("/my-feedback")} />
      {waiting > 0 && <Text style={text.caption}>Ждёт связи: {waiting} — отправится само</Text>}
    </>
  );
}

/** Asks first while work done on the phone has not arrived at the server. */
function SignOutButton({ userId }: { userId: string }) {
  // The sign-in screen replaces this one instead of being pushed on top, so that going back does
  // not return to the profile of someone who has left.
  const { signOut } = useSession();
  return (
    <ChangeButton
      secondary
      title="Выйти"
      testID="sign-out"
      ask={() => askBeforeSignOut(userId)}
      send={signOut}
      taken="signsIn"
      done={() => router.replace("/login")}
    />
  );
}
