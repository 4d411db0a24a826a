#pragma once

#include "screens/fightsetup/GameModeOverrides.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

/// One rule of a game mode: what it is about, and by how much.
class GameModeRulesItemData : public ItemVisualElementData {
public:
    GameModeRulesItemData() = default;
    GameModeRulesItemData(GameModeOverrideType type, int32_t value);

    UI_PROP(std::string, Icon)
    UI_PROP(std::string, Value)
    UI_PROP(bool, DisplayValue, false)
    UI_PROP(std::string, LabelText)
};
using GameModeRules = std::vector<std::shared_ptr<GameModeRulesItemData>>;

/// What a mode changes, or that it changes nothing.
class GameModeRulesDisplayData : public VisualElementData {
public:
    GameModeRulesDisplayData() : GameModeRulesDisplayData(GameModeOverrides()) {}
    explicit GameModeRulesDisplayData(const GameModeOverrides& overrides);

    UI_PROP(GameModeRules, Rules)
    UI_PROP(std::string, EmptyRulesText)  ///< empty where there are rules
};

/// The rules in the `ItemFlexView` "game-mode-rules-display__list".
class GameModeRulesDisplay : public VisualElementWithEditorConfigSwitch<GameModeRulesDisplayData> {
protected:
    void Bind() override;
};

/// Its document binds all that it shows.
class GameModeRulesItem : public VisualElementWithEditorConfigSwitch<GameModeRulesItemData> {};

}  // namespace ui
