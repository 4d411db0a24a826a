#pragma once

#include "heroes/gears/GearWithState.h"
#include "ui/drawers/SideDrawerCustom.h"
#include "ui/widgets/specialmoves/SpecialMoveData.h"

namespace ui {

/// Describes a special move that the player can win. The body of a drawer.
class SpecialMovePreview : public TrovVisualElement {
public:
    /// Describes the move for `hero`, and for all other heroes who can have it.
    void SetData(const heroes::GearPtr& move, const heroes::ICharacterPtr& hero, bool isExclusive);
    /// Describes the move as a hero has it.
    void SetData(const SpecialMovePtr& move, bool isExclusive);

private:
    void ShowExclusive(bool isExclusive);
    void ShowOthers(const heroes::GearPtr& move, const heroes::ICharacter& hero);
};

/// Creates the data for the overlay `SideDrawerCustom`. A move is exclusive if only one summon
/// brings it.
namespace SideDrawerSpecialMovePreviewBuilder {

using DrawerDataPtr = std::shared_ptr<SideDrawerCustomData>;

DrawerDataPtr Build(const heroes::GearPtr& move, const heroes::ICharacterPtr& hero,
                    bool isExclusive);
DrawerDataPtr Build(const SpecialMovePtr& move, bool isExclusive);

}  // namespace SideDrawerSpecialMovePreviewBuilder
}  // namespace ui
