/*
 * Switches the company's public page on or off, takes its address and offers ways to the page
 * already saved. Both components watch the same form store through useRule: PublicPage to decide
 * whether the address field is shown, PublicPageLinks to step aside while the form differs from
 * the saved address.
 */
import { webUrl } from "@/core/server";
import { tell } from "@/device/dialogs";
import { openLink } from "@/device/links";
import { shareText } from "@/device/share";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { useRule } from "@/ui/useRule";
import { slugOf } from "./contractorRules";

/**
 * Names just the two fields used here, so these components don't depend on the rest of the profile
 * form.
 */
type PageStore = FormStore<"hasPage" | "publicSlug">;

const STATES = [
  { value: "yes", label: "Включена" },
  { value: "", label: "Выключена" },
];

/** The company's page that opens without a sign-in. */
export function PublicPage({ of: form }: { of: PageStore }) {
  const isOn = useRule(form, ({ hasPage }) => !!hasPage);
  return (
    <>
      <FormChoice
        of={form}
        name="hasPage"
        label="Публичная страница — открывается без входа: ссылка для визитки и мессенджера. ИНН, документы и сотрудники на ней не показываются"
        options={STATES}
      />
      {isOn && (
        <FormField
          of={form}
          name="publicSlug"
          label={`Адрес: ${webUrl()}/c/…`}
          placeholder="kovsh-service"
          hint="Латинские буквы, цифры и дефис, от 3 до 40 знаков"
          autoCapitalize="none"
          autoCorrect={false}
          shape={slugOf}
        />
      )}
    </>
  );
}

interface LinksProps {
  of: PageStore;
  /** The address under which the page can be opened now. */
  saved: string | null;
  /**
   * The company's name, put before the address in the text that is shared.
   */
  company: string;
}

/** The ways to the page, while the form says what is saved. */
export function PublicPageLinks({ of: form, saved, company }: LinksProps) {
  // With "kovsh" saved, typing "kovsh-2" or switching the page off makes this false, and the
  // buttons go until the form matches the saved address again.
  const isSaved = useRule(form, ({ hasPage, publicSlug }) => !!saved && !!hasPage && publicSlug === saved);
  // Without a saved address this would end in "null"; the return below keeps such a text from
  // reaching a button.
  const address = `${webUrl()}/c/${saved}`;
  if (!isSaved) return null;
  return (
    <SideBySide>
      <PrimaryButton
        secondary
        role="link"
        title="Открыть страницу"
        onPress={() => openLink(address).catch(() => {})}
      />
      <PrimaryButton
        secondary
        title="Поделиться"
        onPress={() =>
          shareText(`${company} — ${address}`).catch(() => tell("Не удалось открыть отправку ссылки"))
        }
      />
    </SideBySide>
  );
}
