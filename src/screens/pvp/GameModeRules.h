#pragma once

#include "screens/fightsetup/GameModeOverrides.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

/// A rule of a game mode: an override and its value.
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

/// The rules of a game mode, or a text saying that it has none.
class GameModeRulesDisplayData : public VisualElementData {
public:
    GameModeRulesDisplayData() : GameModeRulesDisplayData(GameModeOverrides()) {}
    explicit GameModeRulesDisplayData(const GameModeOverrides& overrides);

    UI_PROP(GameModeRules, Rules)
    UI_PROP(std::string, EmptyRulesText)  ///< empty if there are rules
};

/// Shows the rules in the `ItemFlexView` "game-mode-rules-display__list".
class GameModeRulesDisplay : public VisualElementWithEditorConfigSwitch<GameModeRulesDisplayData> {
protected:
    void Bind() override;
};

/// Shows one rule. Its document binds all data.
class GameModeRulesItem : public VisualElementWithEditorConfigSwitch<GameModeRulesItemData> {};

}  // namespace ui
