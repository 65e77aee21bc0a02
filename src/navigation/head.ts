// Runs inside the head before anything is painted, so it stands alone: no imports, no exports.
{
  const root = document.documentElement;
  const read = (store: () => Storage, key: string) => {
    try {
      return store().getItem(key);
    } catch {
      return null;
    }
  };
  root.dataset.theme = read(() => localStorage, 'theme') || 'light';

  // The start-up may change the address before the link of an e-mail is read.
  if (/access_token|error/.test(location.hash)) window.__ovrLink = location.hash;

  const pageName = /(student-portal|teacher-dashboard)(\.html)?$/.exec(location.pathname)?.[1];
  const address = new URL(location.href);
  if (pageName && !address.searchParams.has('page')) {
    address.searchParams.set('page', pageName);
    history.replaceState(history.state, '', address);
  }

  // The page covers itself only while there is somebody to bring back.
  const device = ['ovrana_session', 'ovrana_assessment_backup', 'ovrana_teacher_session'];
  const copies = [read(() => sessionStorage, device[0]) ?? device.map(key => read(() => localStorage, key))];
  if (/"(student|currentTeacher)":\{|"id":/.test(copies.join())) root.dataset.restoring = '';
}
