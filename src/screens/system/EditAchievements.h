#pragma once

#include <array>

#include "economy/inventory/InventoryManager.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/widgets/buttons/ButtonOfParts.h"
#include "ui/widgets/texts/Explanation.h"

namespace ui {

/// An achievement, which can be pinned once the player has earned it. The document contains "icon",
/// which marks achievements that aren't earned yet, the `AsyncImage` "foreground" and the button
/// "button".
class AchievementCard final : public ButtonOfParts {
public:
    AchievementCard();

    void SetData(const economy::InventoryItemState& item);
    void SetSelected(bool isSelected) { EnableClass("item--selected", isSelected); }

protected:
    void OnAttach() override { _explanation.Attach(); }

private:
    Explanation _explanation{*this, false};
};

/// The screen on which the player selects up to four achievements for the public profile.
/// Achievements are the items whose IDs begin with "achievements".
class EditAchievements final : public Screen<ScreenData> {
protected:
    void Bind() override;

private:
    struct Pin {
        std::string Id, Icon;
    };

    void ShowCards(economy::InventoryManager::Items items);
    void OnCardSelected(const Pin& card);
    void ShowPins();
    void OnSaveSelection();

    std::map<std::string, AchievementCard*> _cards;
    std::array<Pin, 4> _pins;  // an empty slot has no id
};

}  // namespace ui
