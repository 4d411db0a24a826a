#pragma once

#include <map>

#include "economy/drops/WishlistsManager.h"
#include "screens/summon/GachaData.h"
#include "toolkit/core/Scheduler.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/widgets/texts/Explanation.h"

namespace ui {

/// Where the player says whom he hopes for at a summon: one hero of each class. It counts once all
/// four are chosen and saved.
///
/// "wishlist-slot-might" and so on are the chosen ones; the tabs of the `InventoryHeader` say of
/// which class the choice in "wishlist__choice-grid" is.
class GachaWishlistScreen : public Screen<GachaWishlistScreenData> {
protected:
    void Bind() override;
    void OnDetach() override { _explanation.reset(); }

private:
    struct Slot {
        const char* Class;
        HeroCardDataPtr Card;
    };
    using Wishlist = std::shared_ptr<const economy::WishlistWithState>;

    void BindSlots();
    void BindHeader();
    void BindTexts();
    /// A finger that stays on a card opens the hero's page.
    void BindHold();
    void BindButtons();

    void Refresh(const Wishlist& wishlist);
    void FillChoices(const economy::WishlistWithState& wishlist);
    void ShowClass(size_t slot);
    void Choose(const heroes::ICharacterPtr& hero);
    void RefreshSelectionState();
    void RefreshActivateButton();

    Slot* SlotOf(const heroes::ICharacter& hero);
    /// Those of the chosen heroes' templates, in the order of the classes.
    std::vector<std::string> Chosen() const;
    void Back();
    void Save();

    std::vector<Slot> _slots;
    HeroCards _choices;
    size_t _shown = 0;
    std::string _wishlistId;
    std::vector<std::string> _saved;  ///< while it counts
    std::optional<Explanation> _explanation;
    toolkit::ItemPtr _hold;
    bool _hasHeld = false;  // the click that follows chooses nobody
};

}  // namespace ui
