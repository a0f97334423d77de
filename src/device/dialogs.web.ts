/*
 * Shows questions and notices as modal dialog elements and gives the answer as a promise. `ask`
 * and `tell` share one queue, so a dialog is built only when its turn comes. The buttons and the
 * cancel event both end in `close`, which takes the element off the page and settles the promise,
 * letting the next one follow.
 */
import { type Question, SECOND_TAP_MS } from "./dialogType";
import { inOrder } from "./inOrder";

// The browser has no system dialog that React Native could open, so the preview draws its own.
function show(
  title: string,
  text: string | undefined,
  buttons: { text: string; value: boolean }[],
): Promise<boolean> {
  const dialog = document.createElement("dialog");
  dialog.setAttribute("role", "alertdialog");
  dialog.setAttribute("aria-label", title);
  dialog.style.cssText =
    "max-width:320px;border:0;border-radius:12px;padding:20px;font:16px/1.4 sans-serif;background:#fff;color:#111;margin:auto";
  const heading = document.createElement("strong");
  heading.textContent = title;
  const body = document.createElement("p");
  body.textContent = text ?? "";
  // Keeps the line breaks of the text, which HTML would otherwise fold into spaces.
  body.style.whiteSpace = "pre-line";
  const row = document.createElement("div");
  row.style.cssText = "display:flex;justify-content:flex-end;flex-wrap:wrap;gap:8px";
  dialog.append(heading, body, row);
  return new Promise((resolve) => {
    const close = (value: boolean) => {
      dialog.remove();
      resolve(value);
    };
    for (const { text: label, value } of buttons) {
      const button = document.createElement("button");
      button.textContent = label;
      button.style.cssText =
        "min-height:48px;padding:0 16px;border:0;background:none;color:#b4500a;font:600 16px sans-serif";
      button.onclick = () => close(value);
      // Dead until SECOND_TAP_MS has passed: with 350, a second click after 200 ms does nothing
      // and one after 400 ms answers.
      button.disabled = true;
      row.append(button);
    }
    setTimeout(() => {
      for (const button of row.querySelectorAll("button")) button.disabled = false;
      // A disabled button can't take the focus, so this waits too. The first button gets it, which
      // in `ask` is the one for no.
      row.querySelector("button")?.focus();
    }, SECOND_TAP_MS);
    // Escape isn't held back by the wait and counts as no.
    dialog.oncancel = () => close(false);
    document.body.append(dialog);
    dialog.showModal();
  });
}

const inDialogs = inOrder();

export const ask = ({ title, text, yes, no = "Отмена" }: Question): Promise<boolean> =>
  inDialogs(() =>
    show(title, text, [
      { text: no, value: false },
      { text: yes, value: true },
    ]),
  );

export const tell = (title: string, text?: string, button?: string): Promise<void> =>
  inDialogs(async () => {
    await show(title, text, [{ text: button ?? "OK", value: true }]);
  });
