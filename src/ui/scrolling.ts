import type { ScrollViewInstance } from "react-native";
import type { Place } from "./inSight";

export const GAP = 16;
/** Until the keyboard's arrival, or new content, has changed the layout. */
export const SETTLE_MS = 80;
/** What appears in a section this soon after a press has been opened by it. */
const OPENING_MS = 1000;
/** By then a slow line has brought the sections of a screen. */
const LOADING_MS = 15_000;
/** What was pressed reaches no further from the finger. */
const PRESSED = 52;

/** Knows where a scroll view stands, and moves it to what has to be seen. */
export function scrolling(setContentHeight: (least: number) => void) {
  let view: ScrollViewInstance | null = null;
  let offset = 0;
  let contentHeight = 0;
  let isShowing = false;
  /** The section that was pressed last: how tall it was, and where what the finger met now stands. */
  let press: { section: Place; height: number; y: number; at: number } | null = null;
  /** The button that has unfolded what stands below it, and how tall all was before. */
  let unfolded: { button: Place; height: number; at: number } | null = null;
  /** The part that a link has led to. */
  let held: { part: Place; at: number } | null = null;
  let isAligning = false;

  const by = (delta: number) => {
    held = null;
    if (press) press.y -= delta;
    view?.scrollTo({ y: Math.max(0, offset + delta), animated: true });
  };

  const show = (part: Place) => {
    if (isShowing) return;
    isShowing = true;
    setTimeout(() => {
      isShowing = false;
      part.current?.measureInWindow((_x, y, _width, height) => {
        view?.measureInWindow((_left, top, _all, shown) => {
          if (y < top || y + height > top + shown) by(y - top - GAP);
        });
      });
    }, SETTLE_MS);
  };

  /** Brings into sight what has opened below a part, so much taller than before, and keeps that part there. */
  const reveal = (opened: number, from: number, to: number) => {
    if (opened <= 0) return;
    view?.measureInWindow((_left, top, _width, shown) => {
      const delta = Math.min(to + opened - (top + shown), from - top);
      if (delta > 0) by(delta);
    });
  };

  /** Sections above the held part appear one after another, and those below it make room for it at the top. */
  const align = () => {
    if (isAligning || !held || Date.now() - held.at > LOADING_MS) return;
    isAligning = true;
    setTimeout(() => {
      isAligning = false;
      held?.part.current?.measureInWindow((_x, y, _width, height) => {
        view?.measureInWindow((_left, top) => {
          if (held && height > 0 && y !== top) view?.scrollTo({ y: offset + y - top, animated: false });
        });
      });
    }, SETTLE_MS);
  };

  const lift = (part: Place) => {
    press = null;
    held = null;
    setTimeout(() => {
      part.current?.measureInWindow((_x, y) => {
        view?.measureInWindow((_left, top, _width, shown) => {
          const delta = y - top - GAP;
          // However little is found, the content is tall enough for the field to stay up there.
          setContentHeight(offset + delta + shown);
          setTimeout(by, SETTLE_MS, delta);
        });
      });
    }, SETTLE_MS);
  };

  return {
    by,
    show,
    lift,
    hold(part: Place) {
      held = { part, at: Date.now() };
      align();
    },
    attach(instance: ScrollViewInstance | null) {
      view = instance;
      return () => {
        view = null;
      };
    },
    moved(y: number) {
      offset = y;
    },
    pressed(section: Place, y: number) {
      held = null;
      const at = Date.now();
      section.current?.measureInWindow((_x, _y, _width, height) => {
        press = { section, height, y, at };
      });
    },
    /** The answer to a press opens what it brings, however slow the line is. */
    answered() {
      if (press) press.at = Date.now();
    },
    /** Who scrolls on looks elsewhere by his own will. */
    dragged() {
      press = null;
      unfolded = null;
      held = null;
    },
    unfolds(button: Place) {
      held = null;
      unfolded = { button, height: contentHeight, at: Date.now() };
    },
    resized(height: number) {
      const hasShrunk = height < contentHeight;
      contentHeight = height;
      align();
      if (unfolded && !hasShrunk && isRecent(unfolded)) {
        const { button, height: before } = unfolded;
        setTimeout(() => {
          button.current?.measureInWindow((_x, y, _width, tall) => {
            reveal(height - before, y - GAP, y + tall + GAP);
          });
        }, SETTLE_MS);
        return;
      }
      if (!press || (!hasShrunk && !isRecent(press))) return;
      const { section, height: before, y: pressedAt } = press;
      setTimeout(() => {
        section.current?.measureInWindow((_x, y, _width, left) => {
          if (!hasShrunk) press && reveal(left - before, press.y - PRESSED, press.y + PRESSED);
          else if (left > 0 && left < before && y + left < pressedAt) show(section);
        });
      }, SETTLE_MS);
    },
  };
}

const isRecent = ({ at }: { at: number }) => Date.now() - at < OPENING_MS;
