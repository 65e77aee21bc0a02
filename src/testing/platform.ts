/** Makes the next matching requests to the test's platform go wrong; the fields are those of `platform/faults.ts`. */
export async function planFault(fault: { path: string; [field: string]: unknown }): Promise<void> {
  await fetch('/test/fault', { method: 'POST', body: JSON.stringify(fault) });
}
