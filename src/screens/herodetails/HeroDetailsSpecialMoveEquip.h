#pragma once

#include <array>

#include "screens/herodetails/HeroDetailsPage.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/widgets/brokerage/StandardResourceCostButton.h"
#include "ui/widgets/specialmoves/SpecialMoveData.h"

namespace ui {

/// The two special moves with which a hero fights, by their ids; empty ones where he has none.
class EquippedSpecialMoves {
public:
    using Moves = std::array<std::string, 2>;

    Moves Now;
    size_t Slot = 0;  ///< the one that the next pick is for

    bool Contains(const std::string& move) const { return Now[0] == move || Now[1] == move; }
    bool HasInOtherSlot(const std::string& move) const { return Now[1 - Slot] == move; }
    /// Puts the move into the slot, or first into the other one while that is empty.
    void Pick(const std::string& move);
};

/// A hero's special moves: the player chooses two of them, and learns others.
class HeroDetailsSpecialMoveEquip : public HeroDetailsPage {
protected:
    void Bind() override;
    void ShowHero(const heroes::CharacterValues& now) override;

private:
    /// Makes the next pick one for that slot, and fills it where it is empty.
    void ChooseSlot(size_t slot);
    /// The move in the slot, if there is one.
    bool SelectEquipped();
    /// Shows the move, and equips it where it isn't yet.
    void Pick(const SpecialMovePtr& move);
    /// Asks for those that are in the slots now.
    void Equip();
    void Select(const SpecialMovePtr& move);
    void ShowChoice();
    void AskToUpgrade();

    EquippedSpecialMoves _equipped;  // as last asked for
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
