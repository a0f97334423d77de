/*
 * Lets a person look for duplicates of the open card and merge one into it. Opening the section
 * loads the candidates; a press on one fetches a preview of what would move, and that preview is
 * what the merge confirms and sends. `Candidates` holds the preview and both requests, and reports
 * a finished merge upwards, where the message stays.
 */
import { useMutation, useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { read } from "@/core/read";
import { vanishes } from "@/core/taken";
import type {
  CatalogDuplicateCandidate,
  CatalogKind,
  CatalogMergePreview,
} from "@/model/company/catalogDedup";
import { dots } from "@/model/text/texts";
import { Entries } from "@/ui/Entries";
import { Failure } from "@/ui/Failure";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";

interface Props {
  /** The card on the screen. It stays, and what is merged into it goes to the archive. */
  id: string;
  kind: CatalogKind;
}

/**
 * Used for loading the list and again in `taken`, so both mean the same cached entry of this kind
 * and card.
 */
const duplicates = ({ kind, id }: Props) =>
  read<CatalogDuplicateCandidate[]>(["catalog-dedup", kind, id], at("catalog-dedup", kind, id, "candidates"));

/** Finds the cards that stand for the same client or machine, and merges them. */
export function CatalogDedup(card: Props) {
  const { tone, text } = useTheme();
  const [isOpen, setOpen] = useState(false);
  // Kept here and not in `Candidates`, which goes away with its preview when the search is closed.
  const [isMerged, setMerged] = useState(false);
  return (
    <Section title="Дубли карточки" ofCards={!isOpen}>
      <PrimaryButton
        secondary
        title={isOpen ? "Свернуть поиск" : "Найти дубли карточки"}
        onPress={() => setOpen(!isOpen)}
      />
      {isMerged && (
        <Text style={[text.secondary, tone.safe]}>Дубль перенесён в архив. Эта карточка основная.</Text>
      )}
      {isOpen && <Candidates card={card} merged={() => setMerged(true)} />}
    </Section>
  );
}

function Candidates({ card, merged }: { card: Props; merged(): void }) {
  const { text } = useTheme();
  const candidates = useQuery(duplicates(card));
  // Null until a candidate was looked at; without a preview there is no merge button.
  const [preview, setPreview] = useState<CatalogMergePreview | null>(null);
  const path = (step: string) => at("catalog-dedup", card.kind, card.id, step);
  // Not a change: a press on another candidate takes the place of the one that still loads.
  const look = useMutation({
    mutationFn: (sourceId: string) =>
      api<CatalogMergePreview>(path("preview"), { method: "POST", body: { sourceId } }),
  });
  const merge = useChange({
    ask: ({ source }: CatalogMergePreview) => ({
      title: "Объединить карточки?",
      text: `«${source.name}» уйдёт в архив`,
      yes: "Объединить",
      destructive: true,
    }),
    // The token comes from the preview, so the request names the very look that the person
    // confirmed.
    send: ({ source, previewToken }) =>
      api(path("merge"), { method: "POST", body: { sourceId: source.id, previewToken } }),
    // The answer is the bare list, so it is passed through whole; the merged card is looked for in
    // it by its id.
    taken: ({ source }) => vanishes(duplicates(card), (all) => all, source.id),
    // Records of every kind move from one card to the other.
    refresh: [[]],
    refused: "here",
    done: () => {
      // The preview describes a card that is now archived, so it goes before the parent is told.
      setPreview(null);
      merged();
    },
  });
  return (
    <>
      {candidates.isLoading && <Text style={text.secondary}>Ищем дубли…</Text>}
      {candidates.data?.length === 0 && <Text style={text.secondary}>Подходящих дублей нет</Text>}
      <Entries of={candidates.data ?? []}>
        {({ id, name, identifiers }) => (
          <>
            <Text style={text.body}>{dots(name, ...identifiers)}</Text>
            <PrimaryButton
              secondary
              title={`Посмотреть перенос · ${name}`}
              busy={look.isPending && look.variables === id}
              disabled={merge.busy}
              onPress={() => {
                // `Failure` shows the merge as well, so what an earlier try left there is cleared
                // for the new candidate.
                merge.clear();
                // Callbacks handed to `mutate` run for the latest call alone: press A and then B,
                // and A's late answer sets no preview. An error removes the old preview, or the
                // button could still merge the candidate chosen before. While one loads, the old
                // preview stays and its button is disabled.
                look.mutate(id, { onSuccess: setPreview, onError: () => setPreview(null) });
              }}
            />
          </>
        )}
      </Entries>
      {preview && (
        <>
          <MergePreview preview={preview} />
          <PrimaryButton
            title="Объединить карточки"
            busy={merge.busy}
            disabled={preview.blockers.length > 0 || look.isPending}
            onPress={() => merge.run(preview)}
          />
        </>
      )}
      <Failure of={[merge, look, candidates]} />
    </>
  );
}

/**
 * A move with count 3 and two examples gives three lines: the label with its 3, then two captions.
 * Blockers come last in red, and a single one also disables the merge button above.
 */
function MergePreview({ preview: { target, source, moves, blockers } }: { preview: CatalogMergePreview }) {
  return (
    <Lines
      of={[
        dots("Основная карточка", target.name),
        dots("В архив", source.name),
        { text: "Реквизиты и настройки основной карточки сохранятся.", kind: "caption" },
        moves.length === 0 && "Связанных записей для переноса нет",
        ...moves.flatMap(({ label, count, examples = [] }) => [
          dots(label, String(count)),
          ...examples.map((example) => ({ text: example, kind: "caption" as const })),
        ]),
        ...blockers.map((blocker) => ({ text: blocker, tone: "crit" as const })),
      ]}
    />
  );
}
