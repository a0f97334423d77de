/*
 * Lets the user go through saved views, page through what the selected one finds, and add, pin or
 * delete views. The choice and the page number live in `Views`; the selected view is worked out
 * from them and the loaded list, and its query feeds the list of requests. Storing and deleting
 * end by changing that choice, which in turn changes what is loaded.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { useSession } from "@/core/session";
import { appears, becomes, vanishes } from "@/core/taken";
import type { SessionUser } from "@/model/account/sessionUser";
import { type SavedRequestView, savedViewLabel } from "@/model/requests/savedViews";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { Spinner } from "@/ui/Spinner";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { RequestList } from "../RequestList";
import { NewViewForm } from "./NewViewForm";
import { NothingFound } from "./NothingFound";
import { savedViews, viewPage } from "./queries";
import { EMPTY_VIEW, hasFilters, selectedView } from "./viewRules";

const REFUSED = ["Подборка", "Проверьте связь"] as const;

/**
 * `Views` is mounted only with a user, so its queries can rely on the id.
 */
export function RequestViewsScreen() {
  const { user } = useSession();
  return user && <Views user={user} />;
}

/** The user's own filters over the requests: to look through, to start the home with, to add and to delete. */
function Views({ user }: { user: SessionUser }) {
  const saved = savedViews(user.id);
  const views = useQuery(saved);
  // Three states: undefined until the user chooses, which lets the pinned view show; an id once he
  // has; null after a deletion, which shows no view.
  const [chosenId, setChosenId] = useState<string | null>();
  const [page, setPage] = useState(1);
  const form = useForm(EMPTY_VIEW);
  // While the list is loading, or when the chosen id is not in it, this is undefined and the query
  // for requests stays disabled.
  const selected = selectedView(views.data ?? [], chosenId);
  // The page goes back to 1 with each choice, since page 5 of one view may not exist in another.
  const select = (id: string | null) => {
    setChosenId(id);
    setPage(1);
  };

  const store = useChange({
    send: (body: { name: string; query: string }, { key }) =>
      api<SavedRequestView>(at("requests", "saved-views"), { method: "PUT", body, idempotencyKey: key }),
    // Recognises the stored view by its trimmed name and its filters. The form sends the name as
    // typed, so " Мои " has to be looked for as "Мои".
    taken: ({ name, query }) =>
      appears(
        "view",
        saved,
        (all) => all,
        (view) => view.name === name.trim() && hasFilters(view, query),
      ),
    refused: REFUSED,
    // Selects the new view by the id from the answer, then empties the form for the next one.
    done: (view) => {
      select(view.id);
      form.fill(EMPTY_VIEW);
    },
  });
  const remove = useChange<SavedRequestView, unknown>({
    ask: ({ name }) => ({
      title: "Удалить подборку?",
      text: name,
      yes: "Удалить",
      destructive: true,
    }),
    send: ({ id }) => api(at("requests", "saved-views", id), { method: "DELETE" }),
    // The deletion counts as done when the id is no longer in the user's list.
    taken: ({ id }) => vanishes(saved, (all) => all, id),
    refused: REFUSED,
    // Null, not undefined: undefined would bring up the pinned view right after the deletion.
    done: () => select(null),
  });
  // Storing and deleting share one flag, so the form and the delete button both wait while either
  // is running.
  const busy = store.busy || remove.busy;

  // The page is part of the query's key, so each page is loaded and cached on its own.
  const found = useQuery(viewPage(selected, user, page));
  // Rounded up to count a partly filled last page: 41 requests at 20 a page make 3. None make 0,
  // which the footer turns into false before it decides on the button.
  const pages = found.data && Math.ceil(found.data.total / found.data.pageSize);
  return (
    <RequestList
      items={found.data?.items}
      ListHeaderComponent={
        <>
          {views.isLoading && <Spinner />}
          {views.isError && (
            <PrimaryButton
              title="Повторить загрузку подборок"
              busy={views.isFetching}
              onPress={() => views.refetch()}
            />
          )}
          {views.data?.map((view) => (
            <PrimaryButton
              key={view.id}
              secondary={view.id !== selected?.id}
              title={savedViewLabel(view)}
              onPress={() => select(view.id)}
            />
          ))}
          {selected && (
            <SideBySide buttons>
              <Pin view={selected} saved={saved} onPress={() => setChosenId(selected.id)} />
              <PrimaryButton
                secondary
                title="Удалить подборку"
                disabled={busy}
                onPress={() => remove.run(selected)}
              />
            </SideBySide>
          )}
        </>
      }
      ListEmptyComponent={selected && <NothingFound of={found} />}
      ListFooterComponent={
        <>
          <SideBySide buttons>
            {page > 1 && <PrimaryButton secondary title="Назад" onPress={() => setPage(page - 1)} />}
            {!!pages && page < pages && (
              <PrimaryButton secondary title="Дальше" onPress={() => setPage(page + 1)} />
            )}
          </SideBySide>
          <NewViewForm of={form} store={{ ...store, busy }} />
        </>
      }
    />
  );
}

interface PinProps {
  view: SavedRequestView;
  /**
   * The same query options that the screen reads with, so the pin's result is looked for in the
   * list on the screen.
   */
  saved: ReturnType<typeof savedViews>;
  onPress(): void;
}

/** Makes the home start with the view, or with the ordinary list again. */
function Pin({ view: { id: viewId, isDefault }, saved, onPress }: PinProps) {
  // The new state is the opposite of the `isDefault` shown. The PUT carries an id and the flag,
  // where storing a new view sends a name and a query to the same address.
  const pin = useChange<void, unknown>({
    send: () =>
      api(at("requests", "saved-views"), { method: "PUT", body: { viewId, isDefault: !isDefault } }),
    taken: () =>
      becomes(saved, (all) => all.some((view) => view.id === viewId && view.isDefault === !isDefault)),
    refused: REFUSED,
  });
  return (
    <PrimaryButton
      secondary
      title={isDefault ? "Открепить подборку" : "Закрепить подборку"}
      disabled={pin.busy}
      onPress={() => {
        // Fixes the choice first. A view may be on the screen only because it is pinned; once
        // unpinned, it would vanish from under the user if no id were chosen. The page stays as it
        // is.
        onPress();
        pin.run();
      }}
    />
  );
}
