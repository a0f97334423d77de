/*
 * Shows a user his pass data, masked at first and in full when he asks, and lets him change or
 * delete them. The summary query decides between the filled and the empty view. One load action
 * fetches the full record for both showing and editing, and its argument tells which of the two
 * follows. The record lives in component state, and close drops it on leaving the form and after
 * deletion.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { useSession } from "@/core/session";
import { becomes } from "@/core/taken";
import { formatDate } from "@/model/time/dates";
import { formatIsoDate } from "@/model/time/days";
import { ChangeButton } from "@/ui/ChangeButton";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Row } from "@/ui/Row";
import { Screen } from "@/ui/Screen";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { PassDataForm } from "./PassDataForm";
import { passPath, passSummary } from "./passQueries";
import type { PassData, PassSummary } from "./passRecords";
import { issuedText, passportText, vehicleLine } from "./passRules";

/** The user's own data for passes to guarded sites. */
export function PassDataScreen() {
  // Renders nothing without a user. The inner component therefore has an id from its first render
  // and can call its hooks unconditionally.
  const { user } = useSession();
  return user && <OwnPassData userId={user.id} />;
}

function OwnPassData({ userId }: { userId: string }) {
  const { text } = useTheme();
  const summary = useQuery(passSummary(userId));
  // Null means that only the masked summary is on screen. It also hides the button for showing
  // everything once the record is there.
  const [full, setFull] = useState<PassData | null>(null);
  const [isEditing, setEditing] = useState(false);
  const path = passPath(userId);
  // The argument of run reaches both send and done: send needs only the record, and done uses the
  // argument to choose the view. Pressing edit after show finds full already set and makes no
  // second request.
  const load = useChange({
    // What is on the screen already is not asked for again: each look is written into the journal.
    send: async (_then: "show" | "edit") => full ?? api<PassData>(path, { query: { full: 1 } }),
    taken: "onPhone",
    refused: ["Не загрузилось", "Проверьте связь"],
    // The record has to be set along with the editing flag. The form takes its starting values
    // from it, and would open empty over existing data if full were still null.
    done: (data, then) => {
      setFull(data);
      setEditing(then === "edit");
    },
  });
  // Forgetting the record matters after a save as well: load prefers what it holds, so an old copy
  // would come back at the next look in place of the changed data.
  const close = () => {
    setEditing(false);
    setFull(null);
  };
  // Stands after all the hooks, so their order is the same whether or not the form is open. When
  // nothing is filled in yet, the button sets the flag without loading, and data is rightly null.
  if (isEditing) return <PassDataForm userId={userId} data={full} close={close} />;
  return (
    <Screen refresh={[summary]} loading={summary}>
      <Loaded of={summary} missing="Не загрузилось. Проверьте связь." retry="Повторить">
        {(known) => (
          <>
            <Text style={text.secondary}>
              На карьеры и заводы пускают по пропуску. Диспетчер подаст заявку охране по этим данным — не
              нужно диктовать паспорт по телефону.
            </Text>
            {known.filled ? (
              <>
                <KnownData summary={known} full={full} />
                {!full && (
                  <PrimaryButton
                    secondary
                    title="Показать полностью"
                    busy={load.busy}
                    onPress={() => load.run("show")}
                  />
                )}
                <PrimaryButton title="Изменить" busy={load.busy} onPress={() => load.run("edit")} />
                <ChangeButton
                  secondary
                  title="Удалить данные"
                  ask={() => ({
                    title: "Удалить данные для пропуска?",
                    text: "Для заявки на пропуск их придётся внести заново.",
                    yes: "Удалить",
                    destructive: true,
                  })}
                  send={() => api(path, { method: "DELETE" })}
                  taken={() => becomes(passSummary(userId), ({ filled }) => !filled)}
                  refused={["Не удалено", "Проверьте связь"]}
                  done={close}
                />
              </>
            ) : (
              <>
                <Text style={text.body}>Не заполнено</Text>
                <PrimaryButton title="Заполнить" onPress={() => setEditing(true)} />
              </>
            )}
            <Text style={text.caption}>
              Паспорт хранится в зашифрованном виде. Видят вы, диспетчер и администратор организации; каждый
              просмотр и выгрузка — в журнале действий.
            </Text>
          </>
        )}
      </Loaded>
    </Screen>
  );
}

/**
 * Works with either level of detail. The summary supplies the car and the consent in both cases,
 * while the full record replaces the masked passport and adds the issuer, the division code and
 * the birth date.
 */
function KnownData({ summary, full }: { summary: PassSummary; full: PassData | null }) {
  const { text } = useTheme();
  const { passportMasked, vehicle, consentByAdmin, consentAt } = summary;
  // Undefined while the full record is not loaded and null when it has no passport; either way the
  // masked text is used, or an empty string if that is null too.
  const passport = full?.passport;
  return (
    <Section title="Ваши данные">
      <Row label="Паспорт" value={passport ? passportText(passport) : (passportMasked ?? "")} />
      {passport && (
        <>
          <Row label="Выдан" value={issuedText(passport)} />
          <Row label="Код подразделения" value={passport.divisionCode} />
        </>
      )}
      {full?.birthDate && <Row label="Дата рождения" value={formatIsoDate(full.birthDate)} />}
      <Row label="Автомобиль" value={vehicle ? vehicleLine(vehicle) : "нет"} />
      <Text style={text.caption}>
        {`Согласие ${consentByAdmin ? "отметил администратор" : "дано вами"} ${formatDate(consentAt)}`}
      </Text>
    </Section>
  );
}
