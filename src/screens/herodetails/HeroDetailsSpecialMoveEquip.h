#pragma once

#include <array>

#include "screens/herodetails/HeroDetailsPage.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/widgets/brokerage/StandardResourceCostButton.h"
#include "ui/widgets/specialmoves/SpecialMoveData.h"

namespace ui {

/// The IDs of the two special moves that a hero has equipped. An empty ID is an empty slot.
class EquippedSpecialMoves {
public:
    using Moves = std::array<std::string, 2>;

    Moves Now;
    size_t Slot = 0;  ///< the slot for the next pick

    bool Contains(const std::string& move) const { return Now[0] == move || Now[1] == move; }
    bool HasInOtherSlot(const std::string& move) const { return Now[1 - Slot] == move; }
    /// Puts the move into the current slot, or into the other one if that is empty.
    void Pick(const std::string& move);
};

/// Lets the player equip two of a hero's special moves, and learn new ones.
class HeroDetailsSpecialMoveEquip : public HeroDetailsPage {
protected:
    void Bind() override;
    void ShowHero(const heroes::CharacterValues& now) override;

private:
    /// Selects the slot for the next pick. If the slot is empty, fills it with a free move.
    void ChooseSlot(size_t slot);
    /// Selects the move in the current slot. Returns false if the slot is empty.
    bool SelectEquipped();
    /// Selects the move, and equips it if it isn't equipped yet.
    void Pick(const SpecialMovePtr& move);
    /// Asks the server to equip the moves in `_equipped`.
    void Equip();
    void Select(const SpecialMovePtr& move);
    void ShowChoice();
    void AskToUpgrade();

    EquippedSpecialMoves _equipped;  // as last requested from the server
    bool _isEquipping = false;
    SpecialMovePtr _selected;
    const std::array<std::shared_ptr<SpecialMoveSlotData>, 2> _slots{
        std::make_shared<SpecialMoveSlotData>(), std::make_shared<SpecialMoveSlotData>()};
    SpecialMoveCards _cards;
    const std::shared_ptr<SpecialMoveDetailsData> _details =
        std::make_shared<SpecialMoveDetailsData>();
    LatestRequest _equipping, _price;
};

}  // namespace ui
