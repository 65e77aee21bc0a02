/*
 * Starts the platform from environment variables and command line options, prints the addresses
 * and sign-ins, and closes it on a signal. Known failures to start are told in a sentence with
 * exit code 1; others are thrown on.
 */
import { startPlatform } from './start';

const has = (option: string) => process.argv.includes(option);

/**
 * The text `0` counts as set and asks for any free port; `abc` becomes NaN, which ends in the
 * message about PORT below.
 */
const port = Number(process.env.PORT || 3000);
const host = process.env.HOST || undefined;
const data = process.env.OVRANA_DATA || 'data';
const isShared = host !== undefined && !/^(localhost|::1|127\.)/.test(host);

const platform = await startPlatform({
  port,
  host,
  data,
  empty: has('--empty'),
  test: has('--test'),
  pages: has('--dev') ? 'dev' : 'built',
}).catch(error => {
  const { code = '', syscall, message } = error;
  if (code === 'EADDRINUSE') {
    console.error(`Port ${port} is in use. Choose another one, for example: PORT=${port + 1} npm start`);
  } else if (code === 'ERR_SOCKET_BAD_PORT' || /^(listen|getaddrinfo)$/.test(syscall)) {
    console.error(`PORT or HOST can't be used: ${message}`);
  } else if (syscall === 'mkdir' || code.startsWith('SQLITE_')) {
    console.error(`The records can't be kept in the folder "${data}": ${message}`);
  } else throw error;
  process.exit(1);
});
const { signIns, admin } = platform;
const url =
  isShared && !/^(0\.0\.0\.0|::)$/.test(host) ? platform.url.replace('localhost', host) : platform.url;
console.log(`\nOvrana Online is ready:  ${url}\n`);
if (isShared)
  console.log(`  It listens on ${host}: whoever can reach it can read and change every record.\n`);
if (signIns) {
  const { teacher, student } = signIns;
  console.log(`  Teacher  ${url}/teacher-dashboard
           ${teacher.email}, password ${teacher.password ?? 'as shown at the first start'}
  Student  ${url}/student-portal?code=${student.code}
           username ${student.username} (${student.name}); on the Laboratory tab, lab code ${student.labCode}`);
}
console.log(`  Admin    ${url}/admin
           ${admin.email}, password ${admin.password ?? 'as chosen, or as shown at the first start'}`);
console.log(`  Mailbox  ${url}/mailbox (mails to teachers, for new accounts and forgotten passwords)\n`);

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  // `once` gives a second signal of the same kind its usual effect, so it ends the process even if
  // closing hangs.
  process.once(signal, async () => {
    await platform.close();
    process.exit();
  });
}
