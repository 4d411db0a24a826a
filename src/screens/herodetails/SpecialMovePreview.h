#pragma once

#include "heroes/gears/GearWithState.h"
#include "ui/drawers/SideDrawerCustom.h"
#include "ui/widgets/specialmoves/SpecialMoveData.h"

namespace ui {

/// What a special move is that the player might win: the body of a drawer.
class SpecialMovePreview : public TrovVisualElement {
public:
    /// For that hero, and for all others who can have it.
    void SetData(const heroes::GearPtr& move, const heroes::ICharacterPtr& hero, bool isExclusive);
    /// As a hero has it.
    void SetData(const SpecialMovePtr& move, bool isExclusive);

private:
    void ShowExclusive(bool isExclusive);
    void ShowOthers(const heroes::GearPtr& move, const heroes::ICharacter& hero);
};

/// Makes what the overlay `SideDrawerCustom` is shown with. Exclusive is what only one summon
/// brings.
namespace SideDrawerSpecialMovePreviewBuilder {

using DrawerDataPtr = std::shared_ptr<SideDrawerCustomData>;

DrawerDataPtr Build(const heroes::GearPtr& move, const heroes::ICharacterPtr& hero,
                    bool isExclusive);
DrawerDataPtr Build(const SpecialMovePtr& move, bool isExclusive);

}  // namespace SideDrawerSpecialMovePreviewBuilder
}  // namespace ui
