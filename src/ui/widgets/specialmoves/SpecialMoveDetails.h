#pragma once

#include "ui/widgets/base/TrovVisualElement.h"
#include "ui/widgets/specialmoves/SpecialMoveData.h"

namespace heroes {
class GearWithState;
}

namespace ui {

/// Describes a hero's special move, and what each level adds to it.
class SpecialMoveDetails : public VisualElementWithEditorConfigSwitch<SpecialMoveDetailsData> {
protected:
    void Bind() override;
};

class SpecialMoveLevelListItem : public VisualElementWithEditorConfigSwitch<LevelRowData> {
protected:
    void Bind() override;
};

/// Shows which hero wears a special move or a rune.
class EquippedBy : public TrovVisualElement {
public:
    void SetData(const heroes::ICharacter& hero);
    void SetData(const heroes::ICharacter& hero, const std::string& title);
};
/// The name that the inventory uses for it.
using SpecialMoveDetailsEquippedPanel = EquippedBy;

/// Describes the effect of a special move or a rune, in general or for the hero that wears it.
class SpecialEffectComponent : public TrovVisualElement {
public:
    /// Without a `hero`, the effect is that for the wearer of the gear. `upgraded` contains the
    /// changes that an upgrade would make to its stats.
    void SetEffectData(const heroes::GearWithState& gear, const std::vector<float>& upgraded = {},
                       heroes::ICharacterPtr hero = {});
};

}  // namespace ui
