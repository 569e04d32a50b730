/** The deployment profile of this build, set by the build's configuration. */
declare const PROFILE: string;

declare module '*.svg' {
  const svg: string;
  export default svg;
}
