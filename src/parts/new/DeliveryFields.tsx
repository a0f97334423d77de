/*
 * Shows the choice of where the parts go and, below it, what that choice needs: an address for
 * SITE, a collector for PICKUP, nothing more otherwise. The values live in the caller's form
 * store, and this component only follows deliveryKind to decide what to show.
 */
import { Text } from "react-native";
import { PART_DELIVERY_CHOICES } from "@/model/parts/quoteCodes";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Refusal } from "@/ui/Refusal";
import { useTheme } from "@/ui/theme";
import { useRule } from "@/ui/useRule";

/**
 * The values are what pickupBy holds in the form, and the labels are only for the buyer.
 */
const COLLECTORS = [
  { value: "SERVICE", label: "Инженер сервиса" },
  { value: "CUSTOMER", label: "Заказчик сам" },
];

interface Props {
  /**
   * Names just the fields used here, so the larger form of the quote can be passed as it is.
   */
  form: FormStore<"deliveryKind" | "deliveryAddress" | "pickupBy">;
  /** He is on the platform, and may collect the parts himself. */
  customerInKalvor: boolean;
}

/** Where the parts go, or who collects them. */
export function DeliveryFields({ form, customerInKalvor }: Props) {
  const { text } = useTheme();
  // Changing the kind only hides fields. Their texts stay in the store, so an address is still
  // there when SITE is chosen again; the body leaves out what doesn't belong to the kind.
  const kind = useRule(form, ({ deliveryKind }) => deliveryKind);
  // Without a customer who may collect, there is no choice to make and pickupBy keeps the value it
  // began with. Refusal takes the place of the choice, so a refusal of that field still has
  // somewhere to appear.
  return (
    <>
      <FormChoice of={form} name="deliveryKind" label="Куда везти" options={PART_DELIVERY_CHOICES} />
      {kind === "SITE" && (
        <FormField
          of={form}
          name="deliveryAddress"
          label="Адрес объекта"
          placeholder="г. Клин, карьер «Северный», КПП 2"
          hint="Примет инженер заявки; адрес поставщик увидит после выбора его предложения"
        />
      )}
      {kind === "PICKUP" && (
        <>
          {customerInKalvor ? (
            <FormChoice of={form} name="pickupBy" label="Кто забирает" options={COLLECTORS} />
          ) : (
            <Refusal of="pickupBy" />
          )}
          <Text style={text.caption}>
            Где забрать, поставщик укажет в предложении; адрес придёт уведомлением тому, кто забирает.
          </Text>
        </>
      )}
    </>
  );
}
