#pragma once

#include "base/Task.h"
#include "screens/social/SocialPlayerListItemData.h"
#include "toolkit/core/Scheduler.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/widgets/buttons/ButtonData.h"
#include "ui/widgets/buttons/ButtonOfParts.h"

namespace ui {

/// Challenges a player. Its parts are the shape "background" and the button "button" over it.
class DuelButton : public ButtonOfParts {
public:
    DuelButton();
    void SetIsEnabled(bool enabled);
    void DeclareAttributes(toolkit::Attributes& attributes) const override;
};

/// A row asks the screen for the menu with all that can be done with its player.
struct PlayerMenuEvent : toolkit::Event {
    PlayerMenuEvent(PlayerRow row, toolkit::Vector2 position)
        : Row(std::move(row)), Position(position) {}
    const PlayerRow Row;
    const toolkit::Vector2 Position;  ///< on the panel
};

/// A row in a list of players. It holds a `SocialPlayerElement` and, in the parts whose names begin
/// with "friend-item__", a button for each thing that can be done at once; its document shows them
/// as the data says. A tap on the row beside them sends a `PlayerMenuEvent`.
class SocialPlayerListItem : public VisualElementWithEditorConfigSwitch<SocialPlayerListItemData> {
protected:
    void Bind() override;
    bool OnDataSourceChanged(SocialPlayerListItemData* data) override;

private:
    using Action = base::Task<> (*)(const PlayerRow& row);

    /// Without an action it can't be pressed.
    std::shared_ptr<StandardButtonData> SetUpButton(const char* name, StandardButtonStyle style,
                                                    const std::string& label, Action act);
    void SetUpIcon(const char* name, const char* icon, Action act);
    /// One after the other.
    base::Task<> Act(Action act);
    base::Task<> Challenge();
    void OpenMenu(const toolkit::ClickEvent& click);

    toolkit::ItemPtr _meter;
    base::Task<> _acting;  ///< what is being done with the row's player
};

}  // namespace ui
