import type { ScrollViewInstance } from "react-native";
import type { Place } from "./inSight";

export const GAP = 16;
/** Until the keyboard's arrival, or new content, has changed the layout. */
export const SETTLE_MS = 80;
/** What appears around the finger this soon after a press has been opened by it. */
const OPENING_MS = 1000;
/** By then a slow line has brought the sections of a screen. */
const LOADING_MS = 15_000;
/** What was pressed reaches no further from the finger. */
const PRESSED = 52;

/** Something that was pressed, and how tall it was. */
interface Pressed {
  place: Place;
  height: number;
}

/** Knows where a scroll view stands, and moves it to what has to be seen. */
export function scrolling(setContentHeight: (least: number) => void) {
  let view: ScrollViewInstance | null = null;
  let offset = 0;
  let contentHeight = 0;
  let isShowing = false;
  /** The last press: where what the finger met now stands, and what was around it, the innermost first. */
  let press: { touch: number; y: number; at: number; around: Pressed[] } | null = null;
  /** The part that a link has led to. */
  let held: { part: Place; at: number } | null = null;
  let isAligning = false;

  const by = (delta: number) => {
    held = null;
    if (press) press.y -= delta;
    view?.scrollTo({ y: Math.max(0, offset + delta), animated: true });
  };

  const show = (part: Place, isWanted = () => true) => {
    if (isShowing) return;
    isShowing = true;
    setTimeout(() => {
      isShowing = false;
      if (!isWanted()) return;
      part.current?.measureInWindow((_x, y, _width, height) => {
        view?.measureInWindow((_left, top, _all, shown) => {
          if (y >= top && y + height <= top + shown) return;
          // What the press has opened meanwhile must not lead back.
          press = null;
          by(y - top - GAP);
        });
      });
    }, SETTLE_MS);
  };

  /** Brings into sight what has opened below a part, so much taller than before, and keeps that part there. */
  const reveal = (opened: number, from: number, to: number) => {
    if (opened <= 0) return;
    view?.measureInWindow((_left, top, _width, shown) => {
      const delta = Math.min(to + opened - (top + shown), from - top);
      if (delta > 0 && press) by(delta);
    });
  };

  /** Finds the first of what was around the finger that now fits. */
  const find = (
    [pressed, ...others]: Pressed[],
    fits: (pressed: Pressed, height: number, y: number) => boolean,
    found: (pressed: Pressed, height: number) => void,
  ) => {
    if (!pressed) return;
    const instance = pressed.place.current;
    if (!instance) return find(others, fits, found);
    instance.measureInWindow((_x, y, _width, height) => {
      if (fits(pressed, height, y)) found(pressed, height);
      else find(others, fits, found);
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
    pressed(place: Place, y: number, touch: number) {
      held = null;
      if (press?.touch !== touch) press = { touch, y, at: Date.now(), around: [] };
      const pressed = { place, height: 0 };
      press.around.unshift(pressed);
      place.current?.measureInWindow((_x, _y, _width, height) => {
        pressed.height = height;
      });
    },
    /** The answer to a press opens what it brings, however slow the line is. */
    answered() {
      if (press) press.at = Date.now();
    },
    /** Who scrolls on looks elsewhere by his own will. */
    dragged() {
      press = null;
      held = null;
    },
    resized(height: number) {
      const hasShrunk = height < contentHeight;
      contentHeight = height;
      align();
      if (!press || (!hasShrunk && !isRecent(press))) return;
      setTimeout(() => {
        if (!press) return;
        const { around, y: finger } = press;
        if (hasShrunk) {
          find(
            [...around].reverse(),
            (part, left, y) => left > 0 && left < part.height && y + left < finger,
            // What the deed itself shows may have come first.
            ({ place }) => show(place, () => press !== null),
          );
        } else {
          find(
            around,
            (part, now) => now > part.height,
            (part, now) => reveal(now - part.height, finger - PRESSED, finger + PRESSED),
          );
        }
      }, SETTLE_MS);
    },
  };
}

const isRecent = ({ at }: { at: number }) => Date.now() - at < OPENING_MS;
