import { startPlatform } from './start';

const has = (option: string) => process.argv.includes(option);

const platform = await startPlatform({
  port: Number(process.env.PORT ?? 3000),
  data: process.env.OVRANA_DATA || 'data',
  empty: has('--empty'),
  test: has('--test'),
  pages: has('--dev') ? 'dev' : 'built',
});
console.log(`Ovrana Online is ready: ${platform.url}`);

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, async () => {
    await platform.close();
    process.exit();
  });
}
