/** The browser's file chooser. Null when the user goes back without a file. */
export async function chooseFile(accept: string): Promise<File | null> {
  const [file] = await chooseFiles(accept, false);
  return file ?? null;
}

export function chooseFiles(accept: string, multiple: boolean): Promise<File[]> {
  const input = document.createElement("input");
  Object.assign(input, { type: "file", accept, multiple });
  return new Promise((resolve) => {
    input.onchange = () => resolve([...(input.files ?? [])]);
    input.oncancel = () => resolve([]);
    input.click();
  });
}
