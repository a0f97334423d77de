/*
 * Shows an engineer his own profile with a year's figures, lets him change his experience, brands
 * and kinds of work, and lists his credentials. The record is turned into form texts, and those
 * texts into a request body. The record itself goes through the same two steps, so that typed and
 * stored values are compared in one shape. Saving sends a partial body by PATCH, and the check of
 * whether it was taken looks at the profile record again.
 */
import { StyleSheet, Text, View } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { isTemporaryError } from "@/core/errors";
import { hasKept, holds } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { arrivalLabel, PROFILE_LIMITS, percentLabel, WORK_KINDS } from "@/model/company/contractorProfile";
import { BRANDS } from "@/model/equipment/brands";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { Form } from "@/ui/Form";
import { FormTags } from "@/ui/FormTags";
import type { Typed } from "@/ui/formStore";
import { Loaded } from "@/ui/Loaded";
import { Screen } from "@/ui/Screen";
import { SideBySide } from "@/ui/SideBySide";
import { readTags, tagsText } from "@/ui/tagRules";
import { spacing, useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useEdits } from "@/ui/useEdits";
import { useForm } from "@/ui/useForm";
import { useFresh } from "@/ui/useFresh";
import { YearField } from "@/ui/YearField";
import { engineerProfile } from "../credentials/credentialQueries";
import type { EngineerProfile } from "../credentials/credentialRecords";
import { credentialTitle } from "../credentials/credentialRules";
import { OwnCredentials } from "../credentials/OwnCredentials";

/** An engineer's own card on the platform. */
export function EngineerProfileScreen() {
  const { text } = useTheme();
  const profile = useFresh(engineerProfile());
  // A lasting error with nothing loaded is read as having no such profile, and a text tells where
  // to look instead. A temporary error goes to Loaded with its retry, and data already at hand
  // keeps the card on show whatever the error.
  const isRefused = !profile.data && !!profile.error && !isTemporaryError(profile.error);
  return (
    <Screen loading={profile} refresh={[profile]}>
      {isRefused ? (
        <Text style={text.secondary}>
          Профиль инженера есть у инженеров и сервисного инженера. Профиль организации — в веб-кабинете,
          раздел «Профиль исполнителя».
        </Text>
      ) : (
        <Loaded of={profile} missing={({ message }) => message} retry="Повторить">
          {(data) => <Profile engineer={data} />}
        </Loaded>
      )}
    </Screen>
  );
}

type ProfileTyped = Typed<"experienceSince" | "brands" | "workKinds">;

/**
 * The form holds texts alone: a year of null becomes an empty field, and each list becomes one
 * text of tags.
 */
const textsOf = ({ profile }: EngineerProfile): ProfileTyped => ({
  experienceSince: String(profile.experienceSince ?? ""),
  brands: tagsText(profile.brands),
  workKinds: tagsText(profile.workKinds),
});
/**
 * The way back from textsOf. An empty year is sent as null, which clears it, and a filled one
 * stays text, such as "2012".
 */
const bodyOf = (typed: ProfileTyped) => ({
  experienceSince: typed.experienceSince || null,
  brands: readTags(typed.brands),
  workKinds: readTags(typed.workKinds),
});
/**
 * What would be sent if nothing were typed. Taking the record through the texts gives its year as
 * "2012" too, where the raw number 2012 would differ from the typed text and look like a change.
 */
const sentIn = (engineer: EngineerProfile) => bodyOf(textsOf(engineer));

/**
 * Drawn only once the profile is loaded, so the form can take its first texts straight from the
 * record.
 */
function Profile({ engineer }: { engineer: EngineerProfile }) {
  const { user, stats, credentials } = engineer;
  const { text } = useTheme();
  const form = useForm(textsOf(engineer));
  // `shown` is the body of the record on the screen, and `bodyIn` makes the same kind of body from
  // any other state of that record. Both must use sentIn, or unchanged fields would not match.
  const edits = useEdits({ record: engineerProfile(), shown: sentIn(engineer), bodyIn: sentIn });
  // The `user` that `send` receives comes from useChange and goes on to the api call. It hides the
  // engineer's `user` taken from the record above.
  const save = useChange({
    send: (changes: Partial<ReturnType<typeof bodyOf>>, { user }) =>
      edits.send(changes, (body) =>
        api<EngineerProfile>(at("me", "engineer-profile"), { method: "PATCH", body, user }),
      ),
    // The body has the year as text and the record has it as a number, so "2012" becomes 2012
    // before the two are compared. A null year, or one left out of the changes, passes through as
    // it is instead of turning into a number.
    taken: ({ experienceSince, ...tags }) =>
      holds(engineerProfile(), ({ profile: now }) =>
        hasKept(now, { ...tags, experienceSince: experienceSince && Number(experienceSince) }),
      ),
    fields: ["experienceSince"],
    refused: ["Не сохранено", "Проверьте связь"],
    done: () => void tell("Сохранено", "Профиль инженера обновлён"),
  });
  // Pairs a brand with its count for the year. With no brands the whole line is left out below.
  const often = stats.topBrands.map(({ brand, count }) => `${brand} — ${count}`);
  return (
    <>
      <Text role="heading" style={text.heading}>
        {user.fullName}
      </Text>
      <SideBySide>
        <Tile
          label="Закрыто"
          value={formatNumber(stats.closedTotal)}
          hint={`за год: ${formatNumber(stats.closedYear)}`}
        />
        <Tile label="Выезд" value={arrivalLabel(stats.arrivalHours)} hint="до прибытия" />
        <Tile label="Возвраты" value={percentLabel(stats.returnRate)} hint="за год" />
      </SideBySide>
      {often.length > 0 && <Text style={text.secondary}>{`Чаще всего за год: ${dots(...often)}`}</Text>}
      <Form of={form} body={(typed) => edits.changed(bodyOf(typed))} change={save} save="Сохранить">
        <YearField of={form} name="experienceSince" label="Стаж с, год" placeholder="2012" />
        <FormTags
          of={form}
          name="brands"
          sending={save.busy}
          label="Марки, с которыми работаете"
          suggestions={BRANDS}
          max={PROFILE_LIMITS.BRANDS}
          placeholder="ЧТЗ, Komatsu…"
        />
        <FormTags
          of={form}
          name="workKinds"
          sending={save.busy}
          label="Виды работ"
          suggestions={WORK_KINDS}
          max={PROFILE_LIMITS.WORK_KINDS}
          placeholder="Гидравлика…"
        />
      </Form>
      <OwnCredentials
        title="Аттестации и допуски"
        credentials={credentials}
        titleOf={(credential) => credentialTitle({ ...credential, number: null })}
      />
    </>
  );
}

/**
 * Takes finished texts only: the caller formats numbers, hours and percentages first.
 */
function Tile({ label, value, hint }: { label: string; value: string; hint: string }) {
  const { text } = useTheme();
  return (
    <View style={styles.tile}>
      <Text style={text.label}>{label}</Text>
      <Text style={text.heading}>{value}</Text>
      <Text style={text.caption}>{hint}</Text>
    </View>
  );
}

const styles = StyleSheet.create({ tile: { gap: spacing.xs, paddingVertical: spacing.md } });
