/*
 * Lets a company apply to sell parts, change the brands it applied with, or withdraw. The
 * application is read from one query, and its status decides which buttons and wording appear.
 * Editing swaps the buttons for a form, so withdrawing is not on offer while brands are being
 * typed. Each change is judged against the same application query.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes, hasKept, holds } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { typedList } from "@/model/text/tags";
import { ChangeButton } from "@/ui/ChangeButton";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { SideBySide } from "@/ui/SideBySide";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { partsShop } from "../queries";
import { shopLines } from "./marketListRules";

/**
 * Shared by both changes below, so applying and withdrawing refresh the same data.
 */
const TOUCHED = [["parts-market"]];

/** A company that is no dealer applies to sell parts all the same. */
export function PartsShop() {
  const [isEditing, setEditing] = useState(false);
  const { data: shop } = useQuery(partsShop());
  // Nothing is drawn until the application has loaded, so a company that already applied does not
  // briefly see the invitation to do so.
  if (!shop) return null;
  // No status means no application. The button then invites the company to apply and has the main
  // look, and there is nothing to withdraw. With a status it turns into a secondary button for
  // changing brands.
  const { status, brands } = shop;
  return (
    <Section title="Магазин запчастей">
      <Lines of={shopLines(shop)} />
      {isEditing ? (
        <BrandsForm brands={brands} close={() => setEditing(false)} />
      ) : (
        <SideBySide buttons>
          <PrimaryButton
            secondary={!!status}
            title={status ? "Изменить марки" : "Стать магазином запчастей"}
            onPress={() => setEditing(true)}
          />
          {status && (
            <ChangeButton<unknown>
              secondary
              title="Снять отметку"
              ask={() => ({
                title: "Снять отметку?",
                text: "Запросы цен как магазину больше приходить не будут.",
                yes: "Снять",
                destructive: true,
              })}
              send={() => api(at("parts-shop"), { method: "DELETE" })}
              taken={() => becomes(partsShop(), (now) => !now.status)}
              refresh={TOUCHED}
              refused={["Не сохранено", "Повторите"]}
            />
          )}
        </SideBySide>
      )}
    </Section>
  );
}

function BrandsForm({ brands, close }: { brands: readonly string[]; close(): void }) {
  // The list is edited as one text: Komatsu and Hitachi become "Komatsu, Hitachi", and typedList
  // turns the text back into a list on saving.
  const form = useForm({ brands: brands.join(", ") });
  // The change works with the bare list of brands; send wraps it into a body, and the check below
  // wraps it again for the comparison.
  const apply = useChange({
    send: (chosen: readonly string[]) => api(at("parts-shop"), { method: "PUT", body: { brands: chosen } }),
    // The brands alone would not show that a check has begun, since a CONFIRMED application may
    // already hold the same ones. The status has to be PENDING as well.
    taken: (chosen) =>
      holds(partsShop(), (now) => now.status === "PENDING" && hasKept(now, { brands: chosen })),
    refresh: TOUCHED,
    refused: ["Не отправлено", "Повторите"],
    // The form closes only here and through cancel. The message is not waited for, so the form
    // goes at once.
    done: () => {
      void tell("Отправлено на проверку", "Решение КАЛВОР придёт уведомлением.");
      close();
    },
  });
  return (
    <Form
      of={form}
      body={({ brands: typed }) => typedList(typed)}
      change={apply}
      save="Отправить на проверку"
      cancel={close}
    >
      <FormField
        of={form}
        name="brands"
        label="Марки через запятую"
        placeholder="Komatsu, Hitachi, Shantui"
        hint="Пусто — любые марки"
        autoCapitalize="words"
      />
    </Form>
  );
}
