/*
 * Checks which texts of a form follow its record when it is read again. Each test calls follow
 * with successive readings; every call also becomes the base that the next one compares with.
 */
import { expect, test } from "vitest";
import { followed, formStore, noteSent } from "./formStore";

test("what was not touched follows the record; typed text stays", () => {
  const form = formStore({ cause: "износ", solution: "", note: "" });
  const follow = followed(form, form.get());
  form.fill({ solution: "замена" });
  follow({ cause: "перегрев", solution: "промывка", note: "" });
  expect(form.get()).toEqual({ cause: "перегрев", solution: "замена", note: "" });
  form.fill({ cause: "" });
  // An emptied text is a touched one: "" differs from "перегрев", the last reading, and stays. The
  // note still equals its last reading and takes the new text.
  follow({ cause: "течь", solution: "промывка", note: "срочно" });
  expect(form.get()).toEqual({ cause: "", solution: "замена", note: "срочно" });
});

test("texts that hold together follow the record only until one of them is touched", () => {
  const form = formStore({ price: "", travel: "" });
  const follow = followed(form, form.get(), true);
  const others = { price: "91000", travel: "Включён" };
  follow(others);
  expect(form.get()).toEqual(others);
  form.fill({ price: "60000" });
  follow({ price: "95000", travel: "" });
  expect(form.get()).toEqual({ price: "60000", travel: "Включён" });
});

test.each([false, true])(
  "a text typed back is not lost to the one sent before; sent itself: %s",
  (isSent) => {
    const form = formStore({ rate: "2500" });
    const follow = followed(form, form.get());
    const read = (rate: string) => {
      follow({ rate });
      return form.get().rate;
    };
    form.fill({ rate: "3100" });
    noteSent(form);
    form.fill({ rate: "2500" });
    if (isSent) noteSent(form);
    // 3100 is this form's own text coming back, so the 2500 typed since stays. That reading also
    // uses up the note of what was sent, and a later 3100 counts as a colleague's.
    expect(read("3100")).toBe("2500");
    // From then on colleagues' texts are taken over, whatever they are.
    expect(["2500", "2900", "3100", "2500"].map(read)).toEqual(["2500", "2900", "3100", "2500"]);
  },
);
