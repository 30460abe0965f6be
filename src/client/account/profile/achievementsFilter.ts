declare global {
  interface DocumentEventMap {
    "account-achievements-filter": CustomEvent<{ filter?: string } | undefined>;
  }
}

/**
 * The category of achievements that the player looks at. Whoever leads to the account page may
 * choose it before there is a list to show it.
 */
export const achievementsFilter = { category: "all" };

document.addEventListener("account-achievements-filter", ({ detail }) => {
  if (detail?.filter) achievementsFilter.category = detail.filter;
});
