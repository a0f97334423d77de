/*
 * Loads the repair results of a template by version and leads from a version, by way of the steps
 * that caused returns, to the requests behind them. The list of versions and the details of a
 * version each have their own `useOneOpen`. The details are mounted only while their version is
 * open, so closing it forgets the chosen step and how far the requests had been unrolled. All
 * requests come with the first answer, and scrolling only shows more of them.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { useState } from "react";
import type { NativeScrollEvent, NativeSyntheticEvent } from "react-native";
import { requestPath } from "@/model/requests/requestLinks";
import { formatNumber } from "@/model/text/numbers";
import { Fold } from "@/ui/Fold";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { ScrollWindow } from "@/ui/ScrollWindow";
import { useOneOpen } from "@/ui/useOneOpen";
import { templateResults } from "./queries";
import type { TemplateVersionResults } from "./versionResults";

/** Whether a template's newer versions made repairs faster or brought more of them back. */
export const TemplateResults = ({ id }: { id: string }) => (
  <Fold title="Результаты по версиям" openTitle="Свернуть результаты">
    <Results id={id} />
  </Fold>
);

function Results({ id }: { id: string }) {
  const results = useQuery(templateResults(id));
  const version = useOneOpen();
  return (
    <Loaded of={results} wait="Загрузка…" retry="Повторить загрузку">
      {({ days, truncated, versions }) => (
        <>
          <Lines
            of={[
              {
                text: `Закрытые ремонты за ${days} дней${truncated ? " · последние 500 заявок" : ""}`,
                kind: "caption",
              },
              versions.length === 0 && "За этот период ремонтов по шаблону нет",
            ]}
          />
          {versions.map((result) => {
            // Repairs without a recorded version have null here and go under the key "0". The same
            // key serves React and the open state, so it has to be a string that stays the same
            // between renders.
            const key = String(result.version ?? 0);
            const title = result.version === null ? "Без снимка версии" : `Версия ${result.version}`;
            return (
              <Version
                key={key}
                title={`${title} · ремонтов ${result.completed}`}
                result={result}
                isOpen={version.isOpen(key)}
                toggle={() => version.toggle(key)}
              />
            );
          })}
        </>
      )}
    </Loaded>
  );
}

interface VersionProps {
  title: string;
  result: TemplateVersionResults["versions"][number];
  isOpen: boolean;
  toggle(): void;
}

const Version = ({ title, result, isOpen, toggle }: VersionProps) => (
  <>
    <PrimaryButton secondary title={title} onPress={toggle} />
    {isOpen && <Details result={result} />}
  </>
);

function Details({ result }: Pick<VersionProps, "result">) {
  const { averageHours, measured, returns, requests } = result;
  const step = useOneOpen();
  // Undefined while no step is chosen, and then the list below shows all requests of the version
  // instead of those of one step. The step is also the key of that list, so another choice mounts
  // it anew, back at its first 20 rows.
  const chosen = returns.find((one) => step.isOpen(one.step));
  return (
    <>
      <Lines
        of={[averageHours !== null && `В среднем ${formatNumber(averageHours)} ч · замеров ${measured}`]}
      />
      {returns.map((one) => (
        <PrimaryButton
          key={one.step}
          secondary
          title={`${one.step} · возвратов ${one.count}`}
          onPress={() => step.toggle(one.step)}
        />
      ))}
      <Requests key={chosen?.step} of={chosen?.requests ?? requests} />
    </>
  );
}

/** There may be 500 of them, so they come as they are scrolled to. */
const PAGE = 20;

/**
 * The count may run past the end, as `slice` stops there: 45 requests are shown as 20, then 40,
 * then 45 at a count of 60.
 */
function Requests({ of: requests }: { of: TemplateVersionResults["versions"][number]["requests"] }) {
  const [count, setCount] = useState(PAGE);
  const more = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    const { contentOffset, layoutMeasurement, contentSize } = nativeEvent;
    // Adds a page as soon as less than one window height is left below the visible part. With a
    // window of 300 and contents of 1000, that is beyond an offset of 400. `count` is the value of
    // the last render, so several scroll events before the next one all ask for the same 40 rows
    // and don't add up.
    if (contentOffset.y + 2 * layoutMeasurement.height > contentSize.height) setCount(count + PAGE);
  };
  return (
    <ScrollWindow rows={6.5} onScroll={more} scrollEventThrottle={100}>
      {requests.slice(0, count).map(({ id, number }) => (
        <PrimaryButton
          key={id}
          secondary
          role="link"
          title={number}
          onPress={() => router.push(requestPath(id))}
        />
      ))}
    </ScrollWindow>
  );
}
