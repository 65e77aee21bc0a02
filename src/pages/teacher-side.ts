import '../core/class-data';

import.meta.glob('../{accounts,dashboard,lessons}/index.ts', { eager: true });
