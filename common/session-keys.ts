/** Keys of the session's values, the same in the encrypted store and in local storage. */
export const KEYS = {
  TOKEN: "vazuzevu_token",
  REFRESH: "vazuzevu_refresh",
  TOKEN_EXPIRY: "vazuzevu_token_expiry",
  SESSION_ID: "vazuzevu_session_id",
  USER: "vazuzevu_user",
} as const;

/** The secrets among them. The encrypted store accepts only these. */
export const SECRET_KEYS = [KEYS.TOKEN, KEYS.REFRESH, KEYS.SESSION_ID] as const;
