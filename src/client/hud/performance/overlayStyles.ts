/*
 * Holds the lit styles of a floating panel with a move handle, a resize edge, buttons and rows of
 * numbers with bars behind them.
 */
import { css } from "lit";

/**
 * Several sizes depend on each other. The top padding of 36px leaves room for the handle of 32px
 * and the buttons, and the handle ends 12px before the right side, where the edge begins. The
 * content is kept lower than the panel, so that it scrolls by itself while the handle stays in
 * place. Without touch-action: none, a touch drag could become a scroll and be cancelled. The
 * spans of a row are positioned so that they paint above its bar.
 */
export const overlayStyles = css`
  .panel {
    position: fixed;
    z-index: 9999;
    box-sizing: border-box;
    max-height: calc(100vh - 16px);
    padding: 36px 16px 12px 12px;
    font: 12px / 1.5 monospace;
    color: white;
    -webkit-user-select: none;
    user-select: none;
    background: rgb(0 0 0 / 0.92);
    border-radius: 8px;
  }

  .dragging {
    opacity: 0.5;
  }

  .handle {
    position: absolute;
    inset: 0 12px auto 0;
    height: 32px;
    cursor: move;
    touch-action: none;
  }

  .edge {
    position: absolute;
    inset: 0 0 0 auto;
    width: 12px;
    cursor: ew-resize;
    touch-action: none;
  }

  .edge::after {
    position: absolute;
    inset: 40% 4px;
    width: 2px;
    content: "";
    background: rgb(255 255 255 / 0.4);
  }

  button {
    padding: 0 8px;
    font: inherit;
    line-height: 20px;
    color: white;
    cursor: pointer;
    background: rgb(255 255 255 / 0.15);
    border: 0;
    border-radius: 4px;
  }

  .panel > button {
    position: absolute;
    top: 8px;
  }

  .reset {
    left: 8px;
  }

  .copy {
    left: 96px;
  }

  .close {
    right: 16px;
  }

  .content {
    max-height: calc(100vh - 56px - 16px);
    overflow-y: auto;
  }

  p,
  h3 {
    margin: 0;
    font-size: inherit;
  }

  .good {
    color: #4ade80;
  }

  .warning {
    color: #fbbf24;
  }

  .bad {
    color: #f87171;
  }

  section {
    margin-top: 8px;
  }

  .quiet {
    opacity: 0.7;
  }

  .columns {
    text-align: right;
  }

  .row {
    position: relative;
    display: flex;
    gap: 8px;
    justify-content: space-between;
    white-space: nowrap;
  }

  .row > i {
    position: absolute;
    inset: 1px auto 1px 0;
    background: rgb(56 132 255 / 0.35);
    border-radius: 2px;
  }

  .row > span {
    position: relative;
  }

  .row > span:first-of-type {
    width: 280px;
    overflow: hidden;
    text-overflow: ellipsis;
  }

  .idle {
    opacity: 0.5;
  }
`;
