/*
 * Edits the contractor profile and, for an engineer who works alone, his experience in the same
 * form. Records become form texts through textsOf, typed texts become a request body through
 * bodyOf, and useEdits picks out what differs from the saved record. Saving sends the company's
 * part first and the engineer's second, since the second repeats brands and kinds of work from the
 * answer to the first. Credentials and the links to the public page stand outside the form and are
 * not part of its saving.
 */
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { hasKept, holds } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { PROFILE_LIMITS, WORK_KINDS } from "@/model/company/contractorProfile";
import { BRANDS } from "@/model/equipment/brands";
import { EQUIPMENT_KINDS } from "@/model/equipment/equipmentKinds";
import { engineerProfile } from "@/staff/credentials/credentialQueries";
import type { EngineerProfile } from "@/staff/credentials/credentialRecords";
import { credentialTitle } from "@/staff/credentials/credentialRules";
import { OwnCredentials } from "@/staff/credentials/OwnCredentials";
import { Form } from "@/ui/Form";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import { FormTags } from "@/ui/FormTags";
import { Lines } from "@/ui/Lines";
import { Section } from "@/ui/Section";
import { readTags, tagsText } from "@/ui/tagRules";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useEdits } from "@/ui/useEdits";
import { useForm } from "@/ui/useForm";
import { YearField } from "@/ui/YearField";
import { companyProfile } from "../queries";
import { CompanyStatuses } from "./CompanyStatuses";
import { type CompanyProfile, engineersSummaryLine, figuresLine } from "./contractorRules";
import { PublicPage, PublicPageLinks } from "./PublicPage";

interface Props {
  company: CompanyProfile;
  /** Only of who works alone. */
  engineer: EngineerProfile | undefined;
}

/**
 * The empty text stands for no, so bodyOf can turn the choice into a boolean with a plain !! and
 * test hasPage the same way.
 */
const SHOWN = [
  { value: "yes", label: "Показывать" },
  { value: "", label: "Не показывать" },
];
const deletionNote = (title: string) => `${title}. Отметка пропадёт из откликов и каталога.`;

type TagList = "brands" | "equipmentKinds" | "workKinds" | "cities";
const TAGS: {
  name: TagList;
  label: string;
  suggestions: readonly string[];
  max: number;
  placeholder: string;
}[] = [
  {
    name: "brands",
    label: "Марки техники",
    suggestions: BRANDS,
    max: PROFILE_LIMITS.BRANDS,
    placeholder: "ЧТЗ, Komatsu…",
  },
  {
    name: "equipmentKinds",
    label: "Виды техники",
    suggestions: EQUIPMENT_KINDS,
    max: PROFILE_LIMITS.EQUIPMENT_KINDS,
    placeholder: "Бульдозер…",
  },
  {
    name: "workKinds",
    label: "Виды работ",
    suggestions: WORK_KINDS,
    max: PROFILE_LIMITS.WORK_KINDS,
    placeholder: "Гидравлика…",
  },
  {
    name: "cities",
    label: "Города выезда",
    suggestions: [],
    max: PROFILE_LIMITS.CITIES,
    placeholder: "Тверь, затем «Готово»",
  },
];

/**
 * Gives the form nothing but texts: null turns into an empty one, and a foundedYear of 2012 into
 * "2012". hasPage is no field of the record; it is derived from whether there is a publicSlug.
 */
const textsOf = ({ profile }: CompanyProfile) => ({
  brands: tagsText(profile.brands),
  equipmentKinds: tagsText(profile.equipmentKinds),
  workKinds: tagsText(profile.workKinds),
  cities: tagsText(profile.cities),
  about: profile.about ?? "",
  foundedYear: String(profile.foundedYear ?? ""),
  inCatalog: profile.inCatalog ? "yes" : "",
  hasPage: profile.publicSlug ? "yes" : "",
  publicSlug: profile.publicSlug ?? "",
});
/**
 * The way back from textsOf. otherBrandQuotes has no field in the form, so it is passed through
 * from the record. A page switched off sends null whatever address is typed, while one switched on
 * with an empty address sends an empty text, which the taken check below relies on. The year stays
 * a text here, and an empty one becomes null.
 */
const bodyOf = (
  typed: ReturnType<typeof textsOf>,
  { otherBrandQuotes }: Pick<CompanyProfile["profile"], "otherBrandQuotes">,
) => ({
  brands: readTags(typed.brands),
  equipmentKinds: readTags(typed.equipmentKinds),
  workKinds: readTags(typed.workKinds),
  cities: readTags(typed.cities),
  about: typed.about,
  foundedYear: typed.foundedYear || null,
  inCatalog: !!typed.inCatalog,
  otherBrandQuotes,
  publicSlug: typed.hasPage ? typed.publicSlug : null,
});
/**
 * Takes the saved record through the same conversions as typed input, so that untouched fields
 * compare as equal: a founding year of 2012 is "2012" on both sides.
 */
const sentIn = (company: CompanyProfile) => bodyOf(textsOf(company), company.profile);

const sinceOf = (engineer: EngineerProfile | undefined) => String(engineer?.profile.experienceSince ?? "");
/**
 * An emptied year goes out as null, which clears it, rather than as an empty text.
 */
const ownIn = (engineer: EngineerProfile) => ({ experienceSince: sinceOf(engineer) || null });

/**
 * Both parts hold only fields that differ from the saved record, and either is an empty object
 * when nothing in it does.
 */
interface Changes {
  company: Partial<ReturnType<typeof bodyOf>>;
  /** Of an engineer who works alone. */
  own: Partial<ReturnType<typeof ownIn>>;
}

/**
 * Years are sent as texts but kept as numbers. "2012" becomes 2012 for the comparison, while null
 * for a cleared year and undefined for one not sent pass through unchanged.
 */
const yearIn = (typed: string | null | undefined) => typed && Number(typed);

export function ProfileForm({ company, engineer: known }: Props) {
  const { text } = useTheme();
  const { profile, stats } = company;
  // One that is read only later would stand in the form without its year, and saving would erase it.
  const [hadEngineer] = useState(!!known);
  // An engineer known at the first render follows later reads; one that arrives afterwards stays
  // out for as long as this form is mounted.
  const engineer = hadEngineer ? known : undefined;
  const form = useForm({ ...textsOf(company), experienceSince: sinceOf(engineer) });
  const edits = useEdits({ record: companyProfile(), shown: sentIn(company), bodyIn: sentIn });
  const ownEdits = useEdits({
    record: engineerProfile(),
    shown: engineer && ownIn(engineer),
    bodyIn: ownIn,
  });
  const save = useChange<Changes>({
    send: async (changes, { user }) => {
      // Must finish before the engineer's part: its answer supplies the brands and kinds of work
      // used below, and if it fails, nothing goes to the engineer's profile.
      const saved = await edits.send(changes.company, (body) =>
        api<CompanyProfile>(at("company", "profile"), { method: "PATCH", body, user }),
      );
      if (!engineer) return saved;
      // Read from the saved answer because changes hold only what was edited: when just the cities
      // were changed, changes.company has no brands to copy.
      const { brands, workKinds } = saved.profile;
      return ownEdits.send(changes.own, (own) =>
        api(at("me", "engineer-profile"), { method: "PATCH", body: { ...own, brands, workKinds }, user }),
      );
    },
    // foundedYear is split off since it was sent as a text and has to be compared as a number; the
    // other fields compare as they were sent.
    taken: ({ company: { foundedYear, ...sent }, own }) => {
      // Part of the comparison for the engineer as well, because the second request writes these
      // two lists into his profile.
      const { brands, workKinds } = sent;
      const isOwnSaved = ({ profile: now }: EngineerProfile) =>
        hasKept(now, { brands, workKinds, experienceSince: yearIn(own.experienceSince) });
      // The engineer's part goes out last: where it is new, it tells of both.
      if (engineer && !isOwnSaved(engineer)) return holds(engineerProfile(), isOwnSaved);
      // A page without an address is refused, though the record looks as it was sent.
      const canHold = sent.publicSlug !== "";
      // Reached when no engineer is in the form, or when his profile already agreed before saving
      // and so proves nothing. Then the company's record has to show the change.
      return holds(
        companyProfile(),
        ({ profile: now }) => canHold && hasKept(now, { ...sent, foundedYear: yearIn(foundedYear) }),
      );
    },
    refresh: [companyProfile().queryKey, engineerProfile().queryKey],
    fields: ["about", "foundedYear", "experienceSince", "publicSlug"],
    refused: ["Не сохранено", "Проверьте связь"],
    done: () => tell("Сохранено", engineer ? "Профиль обновлён" : "Профиль исполнителя обновлён"),
  });
  return (
    <>
      <Text role="heading" style={text.heading}>
        {company.company.name}
      </Text>
      <Section title="Показатели — считает КАЛВОР">
        <Lines of={[figuresLine(stats), !engineer && engineersSummaryLine(company.engineers)]} />
      </Section>
      <Text style={text.secondary}>
        Заказчики ищут исполнителей по марке, виду техники и городу — заполните, чтобы вас нашли.
      </Text>
      <Form
        of={form}
        body={(typed) => ({
          company: edits.changed(bodyOf(typed, profile)) ?? {},
          own: (engineer && ownEdits.changed({ experienceSince: typed.experienceSince || null })) ?? {},
        })}
        change={save}
        save="Сохранить"
      >
        {TAGS.map(({ name, ...field }) => (
          <FormTags key={name} of={form} name={name} sending={save.busy} {...field} />
        ))}
        <FormField
          of={form}
          name="about"
          label="О себе: база, запчасти, выезд"
          multiline
          maxLength={PROFILE_LIMITS.ABOUT}
        />
        <YearField of={form} name="foundedYear" label="Работаю с, год" />
        {engineer && (
          <YearField
            of={form}
            name="experienceSince"
            label="Стаж с, год — в профиле инженера"
            placeholder="2012"
          />
        )}
        <FormChoice
          of={form}
          name="inCatalog"
          label="В каталоге исполнителей — заказчики найдут и передадут заявку напрямую"
          options={SHOWN}
        />
        <PublicPage of={form} />
      </Form>
      <PublicPageLinks of={form} saved={profile.publicSlug} company={company.company.name} />
      <CompanyStatuses questionOf={(credential) => deletionNote(credentialTitle(credential))} />
      {engineer && (
        <OwnCredentials
          title="Мои аттестации и допуски"
          credentials={engineer.credentials}
          titleOf={credentialTitle}
          questionOf={(credential) => deletionNote(credentialTitle(credential))}
        />
      )}
    </>
  );
}
