import { Banner } from "@/ui/Banner";
import { useAvailableUpdate } from "./UpdateCheck";

export function UpdateBanner() {
  const { available, offer } = useAvailableUpdate();
  if (!available) return null;
  const { version, notes } = available;
  return (
    <Banner
      testID="update-banner"
      tone="info"
      title={`Доступна версия ${version}`}
      body={notes ? `Что нового: ${notes}` : "Обновление ставится поверх, заявки и вход сохранятся"}
      action="Обновить"
      onPress={offer}
    />
  );
}
