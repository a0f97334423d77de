import { globSync, readFileSync } from "node:fs";
import { transformSync } from "@babel/core";

// The React Compiler silently passes over what it can't compile. Since nothing is memoised by hand, such a
// component would draw too often without anybody noticing.
interface CompilerEvent {
  kind: string;
  fnLoc?: { start: { line: number } } | null;
  detail?: { reason?: string; options?: { reason?: string } };
}

const skipped: string[] = [];
for (const file of globSync("src/**/*.{ts,tsx}", { exclude: (name) => String(name).includes(".test.") })) {
  const logEvent = (_name: string | null, event: CompilerEvent) => {
    if (!["CompileError", "CompileSkip", "PipelineError"].includes(event.kind)) return;
    const reason = event.detail?.reason ?? event.detail?.options?.reason ?? event.kind;
    skipped.push(`${file}:${event.fnLoc?.start.line ?? "?"} ${reason}`);
  };
  transformSync(readFileSync(file, "utf8"), {
    filename: file,
    babelrc: false,
    configFile: false,
    parserOpts: { plugins: file.endsWith("x") ? ["typescript", "jsx"] : ["typescript"] },
    plugins: [["babel-plugin-react-compiler", { logger: { logEvent } }]],
  });
}

if (skipped.length > 0) {
  console.error(`The React Compiler skips:\n${skipped.join("\n")}`);
  process.exit(1);
}
