#pragma once

#include "heroes/gears/GearWithState.h"
#include "heroes/roster/ICharacter.h"
#include "ui/modals/SwapModal.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

struct RebindModalData : ModalBaseScreenData {
    heroes::ICharacterPtr SwapFromCharacter, SwapToCharacter;
    heroes::GearPtr SpecialMove;
    std::function<void()> OnSwapConfirmClicked;
};

/// Asks whether to move a special move to another hero, and shows what it does for each of them. No
/// screen opens this modal yet.
class RebindModal : public SwapModal {
public:
    ScreenDataPtr MakeData() const override { return std::make_shared<RebindModalData>(); }

protected:
    void OnInit() override;
    base::Task<> OnInitAsync() override;
};

/// Describes what a special move does for a hero: the hero's picture in
/// "binding-stats__legend-icon", the name in "binding-stats__legend-name", and a description with
/// tags.
class BindingStats : public TrovVisualElement {
public:
    void SetData(const heroes::ICharacter& hero, const heroes::GearWithState& move);
};

}  // namespace ui
