// What a vehicle is by its role. No other kind of actor has one of these roles.

export function isTankRole(role: string | undefined): role is 'heavy' | 'tank' {
  return role === 'heavy' || role === 'tank';
}

/** Whether it fires bursts from a light gun where tanks fire shells. */
export function hasAutocannon(role: string | undefined): boolean {
  return role === 'ifv' || role === 'recon_vehicle';
}
