/** Where the session's values are kept, under the same names in the enciphered store and in local storage. */
export const KEYS = {
  TOKEN: "vazuzevu_token",
  REFRESH: "vazuzevu_refresh",
  TOKEN_EXPIRY: "vazuzevu_token_expiry",
  SESSION_ID: "vazuzevu_session_id",
  USER: "vazuzevu_user",
} as const;

/** What opens an account to whoever has it. The enciphered store takes these and nothing else. */
export const SECRET_KEYS = [KEYS.TOKEN, KEYS.REFRESH, KEYS.SESSION_ID] as const;
