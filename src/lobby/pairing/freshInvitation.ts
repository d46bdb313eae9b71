import type { DirectProvider } from '../../page/handles/lobbyHandles';

/** One that has just been made: people need most of its time to hand it on. */
export async function freshInvitation(provider: DirectProvider): Promise<string> {
  return provider.renewInvitation ? provider.renewInvitation() : provider.invitation();
}
