import { page } from '../core/page';
import { closeOnBack } from '../ui/close-on-back';

/** On phones the sidebar is a drawer. */
const WIDEST_PHONE = 768;

let releaseBack = () => {};

function setOpen(open: boolean): void {
  const drawer = document.getElementById('dashboard-sidebar');
  const overlay = document.getElementById('mobile-menu-overlay');
  if (!drawer || !overlay || drawer.classList.contains('active') === open) return;
  drawer.classList.toggle('active', open);
  overlay.classList.toggle('active', open);
  // Tab must not go on to controls that the drawer covers.
  drawer.nextElementSibling?.toggleAttribute('inert', open);
  const toggle = document.getElementById('mobile-menu-toggle');
  toggle?.setAttribute('aria-expanded', String(open));
  if (!open && drawer.contains(document.activeElement)) toggle?.focus();
  document.body.style.overflow = open ? 'hidden' : '';
  releaseBack();
  if (open) releaseBack = closeOnBack(() => page.closeMobileMenu());
}

export function toggleMobileMenu(): void {
  setOpen(!document.getElementById('dashboard-sidebar')?.classList.contains('active'));
}

export function closeMobileMenu(): void {
  setOpen(false);
}

addEventListener('resize', () => {
  if (innerWidth > WIDEST_PHONE) page.closeMobileMenu();
});

document.addEventListener('keydown', event => {
  if (event.key === 'Escape') page.closeMobileMenu();
});

/** Before the entry's action, which may only say that it is locked. */
function closeForEntry({ target }: Event): void {
  if ((target as Element).closest('.menu-item')) page.closeMobileMenu();
}
document.addEventListener('click', closeForEntry, { capture: true });

// On phones the seldom used parts start folded, to save height.
for (const tools of document.querySelectorAll<HTMLDetailsElement>('.file-tools')) {
  tools.open = innerWidth > WIDEST_PHONE;
}
