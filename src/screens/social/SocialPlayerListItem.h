#pragma once

#include "base/Task.h"
#include "screens/social/SocialPlayerListItemData.h"
#include "toolkit/core/Scheduler.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/widgets/buttons/ButtonData.h"
#include "ui/widgets/buttons/ButtonOfParts.h"

namespace ui {

/// A button that challenges a player to a duel. Consists of the shape "background" and the button
/// "button" on top of it.
class DuelButton : public ButtonOfParts {
public:
    DuelButton();
    void SetIsEnabled(bool enabled);
    void DeclareAttributes(toolkit::Attributes& attributes) const override;
};

/// Sent by a row when its player's context menu should open.
struct PlayerMenuEvent : toolkit::Event {
    PlayerMenuEvent(PlayerRow row, toolkit::Vector2 position)
        : Row(std::move(row)), Position(position) {}
    const PlayerRow Row;
    const toolkit::Vector2 Position;  ///< in panel coordinates
};

/// A row in a list of players. Contains a `SocialPlayerElement` and buttons for the most important
/// actions, whose names begin with "friend-item__". The document shows the buttons that the data
/// allows. A tap elsewhere on the row sends a `PlayerMenuEvent`.
class SocialPlayerListItem : public VisualElementWithEditorConfigSwitch<SocialPlayerListItemData> {
protected:
    void Bind() override;
    bool OnDataSourceChanged(SocialPlayerListItemData* data) override;

private:
    using Action = base::Task<> (*)(const PlayerRow& row);

    /// The button is disabled if `act` is null.
    std::shared_ptr<StandardButtonData> SetUpButton(const char* name, StandardButtonStyle style,
                                                    const std::string& label, Action act);
    void SetUpIcon(const char* name, const char* icon, Action act);
    /// Starts the action unless an earlier one is still running. Returns the running action.
    base::Task<> Act(Action act);
    base::Task<> Challenge();
    void OpenMenu(const toolkit::ClickEvent& click);

    toolkit::ItemPtr _meter;
    base::Task<> _acting;  ///< the action that is running for the row's player
};

}  // namespace ui
