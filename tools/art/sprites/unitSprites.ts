/*
 * Holds the units as grids of letters, together with the colours of these letters. Every grid is a
 * square with an odd side, from 3 to 11, so it has a cell exactly in the middle. The loaded
 * carriage differs from the empty one only in that cell.
 */
import { ink, ownerGrey, signal } from "../style";

/**
 * A letter in a drawing needs an entry here; only the dot has none. `F`, `B` and `H` are the greys
 * for the owner.
 */
export const unitPalette = {
  F: ownerGrey.territory,
  B: ownerGrey.border,
  H: ownerGrey.highlight,
  K: ink.outline,
  W: "#ffffff",
  Y: signal.gold,
};

/** Units never rotate on the map, so each drawing must fit every direction. */
export const unitSprites = {
  transportship: `
    ....K....
    ...KFK...
    ..KFFFK..
    ..KFFFK..
    .KFFFFFK.
    KKKKWKKKK
    KWWWWWWWK
    .KBBBBBK.
    ..KKKKK..`,
  warship: `
    .....K.....
    ....KWK....
    ....KWK....
    ...KFFFK...
    KKKKFWFKKKK
    WWWFFFFFWWW
    KKKFFFFFKKK
    KFFFFFFFFFK
    KFFFFFFFFBK
    .KBBBBBBBK.
    ..KKKKKKK..`,
  tradeship: `
    .........
    .KKKKKKK.
    .KYYKWWK.
    .KYYKWWK.
    KKKKKKKKK
    KFFFFFFFK
    KFFFFFFFK
    .KBBBBBK.
    ..KKKKK..`,
  samMissile: `
    .W.
    WFW
    .W.`,
  atombomb: `
    .KKK.
    KFFFK
    KFHFK
    KFFBK
    .KKK.`,
  hydrogenbomb: `
    ..KKK..
    .KFFFK.
    KFFHFFK
    KFHWHFK
    KFFHFBK
    .KFFBK.
    ..KKK..`,
  mirv2: `
    ....K....
    ...KWK...
    .KKKFKKK.
    .KFFHFFK.
    KWFHWHFWK
    .KFFHFBK.
    .KKKBKKK.
    ...KWK...
    ....K....`,
  trainEngine: `
    KFK
    FWF
    KFK`,
  trainCarriage: `
    KBK
    BFB
    KBK`,
  trainCarriageLoaded: `
    KBK
    BYB
    KBK`,
};
