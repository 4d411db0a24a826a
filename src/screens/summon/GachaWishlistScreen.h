#pragma once

#include <map>

#include "economy/drops/WishlistsManager.h"
#include "screens/summon/GachaData.h"
#include "toolkit/core/Scheduler.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/widgets/texts/Explanation.h"

namespace ui {

/// The screen on which the player chooses a preferred hero of each class for a summon. The wishlist
/// takes effect once all four are chosen and saved.
///
/// "wishlist-slot-might" and so on show the chosen heroes. The tabs of the `InventoryHeader` select
/// the class listed in "wishlist__choice-grid".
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
    /// A long press on a card opens the hero's page.
    void BindHold();
    void BindButtons();

    void Refresh(const Wishlist& wishlist);
    void FillChoices(const economy::WishlistWithState& wishlist);
    void ShowClass(size_t slot);
    void Choose(const heroes::ICharacterPtr& hero);
    void RefreshSelectionState();
    void RefreshActivateButton();

    Slot* SlotOf(const heroes::ICharacter& hero);
    /// Returns the first slot without a hero.
    std::optional<size_t> EmptySlot() const;
    /// Returns the template IDs of the chosen heroes, in the order of the classes.
    std::vector<std::string> Chosen() const;
    void Back();
    void Save();

    std::vector<Slot> _slots;
    HeroCards _choices;
    size_t _shown = 0;
    std::string _wishlistId;
    std::vector<std::string> _saved;  ///< the saved templates; empty unless the wishlist is active
    std::optional<Explanation> _explanation;
    toolkit::ItemPtr _hold;
    bool _hasHeld = false;  // ignore the click that follows a long press
};

}  // namespace ui
