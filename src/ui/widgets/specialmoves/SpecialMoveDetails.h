#pragma once

#include "ui/widgets/base/TrovVisualElement.h"
#include "ui/widgets/specialmoves/SpecialMoveData.h"

namespace heroes {
class GearWithState;
}

namespace ui {

/// A hero's special move in words, with what each level adds.
class SpecialMoveDetails : public VisualElementWithEditorConfigSwitch<SpecialMoveDetailsData> {
protected:
    void Bind() override;
};

class SpecialMoveLevelListItem : public VisualElementWithEditorConfigSwitch<LevelRowData> {
protected:
    void Bind() override;
};

/// Names the hero who wears a special move or a rune.
class EquippedBy : public TrovVisualElement {
public:
    void SetData(const heroes::ICharacter& hero);
    void SetData(const heroes::ICharacter& hero, const std::string& title);
};
/// The inventory's name for it.
using SpecialMoveDetailsEquippedPanel = EquippedBy;

/// What a special move or a rune does, by itself or for the hero who has it.
class SpecialEffectComponent : public TrovVisualElement {
public:
    /// The hero is the gear's wearer where none is given. `upgraded` are the changes that its stats
    /// would have.
    void SetEffectData(const heroes::GearWithState& gear, const std::vector<float>& upgraded = {},
                       heroes::ICharacterPtr hero = {});
};

}  // namespace ui
