import { listenForActions } from '../core/actions';
import '../core';
import '../ui';
import { listenForDialogKeys } from '../ui/dialog';

listenForActions();
listenForDialogKeys();
