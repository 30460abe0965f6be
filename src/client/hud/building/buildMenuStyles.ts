/*
 * Styles a centred menu that scrolls when it is too tall, with wrapping rows of buttons. The
 * selectors for plain elements such as `button` and `*` expect the scope of a shadow root; in a
 * whole page they would match everything.
 */
import { css } from "lit";

/**
 * A row is 632 pixels wide at most, which fits five buttons: 5 * 120 plus 4 gaps of 8. The
 * border-box sizing matters here, as padding and border would otherwise widen each button. Up to
 * 480 pixels, each button takes half the row less 4 pixels, so two of them and the gap fill it
 * exactly. That block must stay after the one for 768 pixels, because both match on a narrow
 * screen and the later rule wins.
 */
export const buildMenuStyles = css`
  * {
    box-sizing: border-box;
  }

  .menu {
    position: fixed;
    top: 50%;
    left: 50%;
    z-index: 9998;
    max-width: 95vw;
    max-height: 95vh;
    padding: 10px;
    overflow-y: auto;
    color: var(--color-ink-strong);
    -webkit-user-select: none;
    user-select: none;
    background: var(--color-page);
    border: 1px solid rgb(255 255 255 / 0.12);
    border-radius: var(--radius-2xl);
    box-shadow: var(--shadow-raised);
    transform: translate(-50%, -50%);
  }

  .row {
    display: flex;
    flex-wrap: wrap;
    gap: 8px;
    justify-content: center;
    max-width: 632px;
  }

  button {
    position: relative;
    display: flex;
    flex-direction: column;
    gap: 2px;
    align-items: center;
    justify-content: center;
    width: 120px;
    min-height: 140px;
    padding: 8px;
    font: inherit;
    font-size: 13px;
    line-height: 1.25;
    color: inherit;
    text-align: center;
    cursor: pointer;
    background: rgb(255 255 255 / 0.07);
    border: 1px solid rgb(255 255 255 / 0.1);
    border-radius: var(--radius-xl);
    transition: 120ms var(--ease-settle);
    transition-property: scale, background-color;
  }

  small {
    font-size: 11px;
    color: rgb(255 255 255 / 0.7);
  }

  .cost {
    display: flex;
    gap: 4px;
    align-items: center;
    margin-top: auto;
    font-weight: 700;
    font-variant-numeric: tabular-nums;
    color: var(--color-gold);
  }

  .count {
    position: absolute;
    top: 6px;
    right: 6px;
    min-width: 22px;
    padding: 1px 6px;
    font-size: 12px;
    font-weight: 700;
    background: var(--color-accent-deep);
    border-radius: 999px;
  }

  button:not(:disabled):hover {
    background: rgb(255 255 255 / 0.14);
    scale: 1.05;
  }

  button:not(:disabled):active {
    scale: 0.95;
  }

  button:focus-visible {
    outline: 2px solid var(--color-accent-bright);
  }

  button:disabled {
    color: rgb(255 255 255 / 0.6);
    cursor: not-allowed;
    background: rgb(255 255 255 / 0.03);
  }

  button:disabled > img {
    opacity: 0.5;
  }

  button:disabled .cost {
    color: #ff7b7b;
  }

  @media (width <= 768px) {
    .menu {
      width: 80vw;
      max-height: 80vh;
    }

    button {
      width: 140px;
      min-height: 120px;
    }
  }

  @media (width <= 480px) {
    .menu {
      max-height: 70vh;
    }

    button {
      width: calc(50% - 4px);
      min-height: 100px;
      padding: 4px 6px;
    }

    button > img {
      width: 24px;
      height: 24px;
    }
  }
`;
