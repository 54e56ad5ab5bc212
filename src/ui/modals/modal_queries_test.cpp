/*
 * Checks that the lookup by name passes over a plain view of the same name and a modal already
 * marked Destroyed.
 */
#include "ui/modals/modal_queries.h"

#include <gtest/gtest.h>

#include "ui/views/create_view.h"

TEST(ModalQueries, FindOnlyOpenModalsOfThatName) {
    Contexts contexts;
    CreateView("Offer");  // not a modal
    const GameEntity store = CreateGamePopup("Store"), offer = CreateGamePopup("Offer");
    EXPECT_EQ(GetModal("Offer"), offer);
    DestroyModal("Offer");
    // The second call finds no match and must do nothing.
    DestroyModal("Offer");
    EXPECT_TRUE(offer.Has<Destroyed>());
    EXPECT_FALSE(IsModalShowed("Offer"));
    EXPECT_EQ(GetModal("Store"), store);
}
