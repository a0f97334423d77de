import { useFocusEffect } from "expo-router";
import { useState } from "react";
import { notifyChecksStale } from "@/core/notifyCheck";
import { openAppSettings } from "@/device/links";
import { Banner } from "@/ui/Banner";

/** Warns when the phone has not let the app look for new requests for more than a day. */
export function NotifyStaleBanner() {
  const [isStale, setStale] = useState(false);
  useFocusEffect(() => {
    notifyChecksStale().then(setStale, () => {});
  });
  if (!isStale) return null;
  return (
    <Banner
      tone="warn"
      title="Уведомления о заявках задерживаются"
      body="Телефон больше суток не давал КАЛВОР проверить новые заявки. Разрешите работу в фоне: «Батарея» → «Без ограничений» (Xiaomi — «Контроль активности» → «Нет ограничений» и «Автозапуск»)."
      action="Открыть настройки КАЛВОР"
      onPress={() => void openAppSettings().catch(() => {})}
    />
  );
}
