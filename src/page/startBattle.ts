// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { DeploymentPreferences } from './handles/panelHandles';
import type { BattlePage } from './pageState';

export function requestStart(page: BattlePage): void {}

export function deploy(page: BattlePage, preferences?: DeploymentPreferences): void {}

export function startNotice(page: BattlePage, message: string, origin?: HTMLElement | null): void {}
