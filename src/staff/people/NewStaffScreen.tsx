import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { StyleSheet, Text, View } from "react-native";
import { companySettings } from "@/company/queries";
import { webUrl } from "@/core/server";
import { tell } from "@/device/dialogs";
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
  const [added, setAdded] = useState<StaffUser | null>(null);
  return (
    <AdminOnly permission="user:manage" title="Пользователи">
      <Screen>{added ? <Invitation user={added} /> : <NewStaffForm added={setAdded} />}</Screen>
    </AdminOnly>
  );
}

/** The temporary password stands nowhere else and is gone with the screen. */
function Invitation({ user }: { user: StaffUser }) {
  const { colors, text } = useTheme();
  const leave = useLeave();
  const company = useQuery(companySettings());
  const message = staffInvitation({
    ...user,
    companyName: company.data?.name ?? "вашей организации",
    password: user.temporaryPassword ?? "",
    webUrl: webUrl(),
  });
  return (
    <>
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
      <PrimaryButton
        title="Отправить сотруднику"
        onPress={() => shareText(message).catch(() => tell("Не удалось открыть отправку"))}
      />
      <PrimaryButton secondary title="Готово" onPress={leave} />
    </>
  );
}

const styles = StyleSheet.create({
  message: { padding: spacing.md, borderWidth: 1, borderRadius: radius.md },
});
