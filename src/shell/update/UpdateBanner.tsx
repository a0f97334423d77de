/*
 * Tells of a newer version while one is known and draws nothing otherwise; pressing it makes the
 * offer again.
 */
import { Banner } from "@/ui/Banner";
import { useAvailableUpdate } from "./UpdateCheck";

export function UpdateBanner() {
  const { available, needsRemoval, offer } = useAvailableUpdate();
  if (!available) return null;
  const { version, notes } = available;
  const news = notes ? `Что нового: ${notes}` : "Обновление ставится поверх, заявки и вход сохранятся";
  // The warning about removal outranks the news, whose fallback text promises that requests and
  // the sign-in are kept.
  return (
    <Banner
      testID="update-banner"
      tone="info"
      title={`Доступна версия ${version}`}
      body={needsRemoval ? "Эта версия ставится заново, поверх не встанет" : news}
      action="Обновить"
      onPress={offer}
    />
  );
}
