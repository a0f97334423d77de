/*
 * Shows the form for a new user and, once he is created, the invitation with his temporary
 * password in its place. `finish` links the two: it stores the user, which swaps the views, and
 * opens a dialog with the same message if the administrator has gone to another screen by then.
 * Both ways share the text through `send`.
 */
import { useQuery } from "@tanstack/react-query";
import { useNavigation } from "expo-router";
import { useState } from "react";
import { StyleSheet, Text, View } from "react-native";
import { companySettings } from "@/company/queries";
import { webUrl } from "@/core/server";
import { ask, tell } from "@/device/dialogs";
import { shareText } from "@/device/share";
import type { StaffUser } from "@/model/staff/userBodies";
import { AdminOnly } from "@/ui/AdminOnly";
import { Group } from "@/ui/Group";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Screen } from "@/ui/Screen";
import { radius, spacing, useTheme } from "@/ui/theme";
import { useLeave } from "@/ui/useLeave";
import { staffInvitation } from "./invitation";
import { NewStaffForm } from "./NewStaffForm";

/** Adds a user and hands his invitation on. */
export function NewStaffScreen() {
  // Null means the form is shown. Nothing sets it back to null, so another user needs the screen
  // opened anew.
  const [added, setAdded] = useState<StaffUser | null>(null);
  const company = useQuery(companySettings());
  const navigation = useNavigation();
  // Built anew at each drawing, so the company's name replaces the general words in the invitation
  // as soon as the settings arrive. The dialog keeps the text that it was opened with.
  const messageTo = (user: StaffUser) =>
    staffInvitation({
      ...user,
      companyName: company.data?.name ?? "вашей организации",
      password: user.temporaryPassword ?? "",
      webUrl: webUrl(),
    });
  const finish = (user: StaffUser) => {
    setAdded(user);
    // Focus is asked for when the answer arrives, not at drawing, because the administrator may
    // have left in between. The dialog is not awaited, so the form's change does not wait for it
    // to be closed.
    if (!navigation.isFocused()) void offerInvitation(messageTo(user));
  };
  return (
    <AdminOnly permission="user:manage" title="Пользователи">
      {added ? <Invitation message={messageTo(added)} /> : <NewStaffForm added={finish} />}
    </AdminOnly>
  );
}

/**
 * A failed share ends in a notice and not in a rejection, which lets the loop below go on to ask
 * again.
 */
const send = (message: string) => shareText(message).catch(() => tell("Не удалось открыть отправку"));

/** For who has left the screen while the user was being added: the dialog stays until he is done with it. */
async function offerInvitation(text: string): Promise<void> {
  // "Yes" shares the text and brings the dialog back, so the password is still at hand if the
  // share failed or was called off. "No" ends the loop.
  while (await ask({ title: "Пользователь добавлен", text, yes: "Отправить сотруднику", no: "Готово" }))
    await send(text);
}

/** The temporary password stands nowhere else and is gone with the screen. */
function Invitation({ message }: { message: string }) {
  const { colors, text } = useTheme();
  // Leaving drops the state that holds the password.
  const leave = useLeave();
  return (
    <Screen>
      <Group>
        <Text role="heading" style={text.heading}>
          Пользователь добавлен
        </Text>
        <Text style={text.secondary}>
          Пароль временный и показан только здесь. Отправьте сообщение лично — в мессенджер или СМС, не в
          общий чат.
        </Text>
      </Group>
      <View style={[styles.message, { borderColor: colors.iron, backgroundColor: colors.steel }]}>
        <Text selectable style={text.mono} testID="invitation">
          {message}
        </Text>
      </View>
      <PrimaryButton title="Отправить сотруднику" onPress={() => send(message)} />
      <PrimaryButton secondary title="Готово" onPress={leave} />
    </Screen>
  );
}

const styles = StyleSheet.create({
  message: { padding: spacing.md, borderWidth: 1, borderRadius: radius.md },
});
