// Scales of the camera, in pixels per tile, at which structures look different.

/** Up to this scale, structures are shown as dots. */
export const DOT_ZOOM = 0.5;
/** From this scale on, structures are shown as buildings instead of icons. */
export const SPRITE_ZOOM = 4.3;
/** Icons grow with the map up to this scale. */
export const ICON_FULL_SIZE_ZOOM = 1.4;
/** Icons grow again from this scale on, if the player has switched the buildings off. */
export const ICON_GROWTH_ZOOM = 3.5;
/** Level numbers above buildings grow from this scale on. */
export const LEVEL_GROWTH_ZOOM = 3;
/** How many tiles above its building a level number stands. */
export const LEVEL_RAISE = 4;
