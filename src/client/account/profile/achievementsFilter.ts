declare global {
  interface DocumentEventMap {
    "account-achievements-filter": CustomEvent<{ filter?: string } | undefined>;
  }
}

/**
 * The selected category of achievements. Stored here, because a link to the account page can select
 * it before the panel exists.
 */
export const achievementsFilter = { category: "all" };

document.addEventListener("account-achievements-filter", ({ detail }) => {
  if (detail?.filter) achievementsFilter.category = detail.filter;
});
