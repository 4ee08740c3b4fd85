/// <reference types="vite/client" />

/** Makes TypeScript reject settings that aren't listed below. */
interface ViteTypeOptions {
  strictImportMetaEnv: true
}

/** Names of the settings, without "VITE_". `.env` contains their values for the local servers. */
type Setting =
  | 'HOST'
  | 'IM_HOST'
  | 'WS'
  | 'SIG'
  | 'AGORA_APP_ID'
  | 'UPLOAD_GRANT'
  | 'SHARE_HREF'
  | 'SHARE_INVITE'
  | 'SHARE_HREF_INVITE'
  | 'SHARE_HREF_PRIZE'
  | 'KEY_HOSTS'
  | 'SHARE_IMAGE'
  | 'GROUP_PAGE'
  | 'TOURNAMENT_PAGE'
  | 'NEWBIE_PAGE'
  | 'NEW_YEAR_PAGE'
  | 'FIRST_BAG'
  | 'OTHER_BAGS'
  | 'PASS_PRIZES'
  | 'MUSIC_URL'
  | 'LOTTERY_ODDS'
  | 'PRIVACY_PAGE'
  | 'AGREEMENT_PAGE'
  | 'WITHDRAWAL_PAGE'
  | 'CUSTOMER_URL'
  | 'CORPID'
  | 'SUPPORT_MAIL'
  | 'OFFICIAL_ACCOUNT'
  | 'PUSH_SERVICE'
  | 'UPDATE_KEY'
  | 'TEST_TOOLS'

interface ImportMetaEnv extends Readonly<Record<`VITE_${Setting}`, string>> {
  /** Whether the build is for the local servers: then browsers simulate WeChat and other apps. */
  readonly SERVES_LOCALLY: boolean
}
