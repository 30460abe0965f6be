/** Where the look of structures changes with the scale of the camera, in pixels for each tile. */

/** Up to here a structure is a dot. */
export const DOT_ZOOM = 0.5;
/** From here on buildings stand on the map in place of icons. */
export const SPRITE_ZOOM = 4.3;
/** An icon grows up to here. */
export const ICON_FULL_SIZE_ZOOM = 1.4;
/** Icons shown in place of buildings grow again from here. */
export const ICON_GROWTH_ZOOM = 3.5;
/** The level numbers grow from here. */
export const LEVEL_GROWTH_ZOOM = 3;
/** A level stands above its building by so many tiles. */
export const LEVEL_RAISE = 4;
