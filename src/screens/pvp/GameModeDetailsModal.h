#pragma once

#include "screens/pvp/GameModeData.h"
#include "ui/modals/DialogWithCloseTemplate.h"

namespace ui {

/// Everything about a game mode: texts and picture, which its document binds, its rules in
/// "game-mode-details__rules-display", and what it costs and gives in
/// "game-mode-details__entry-cost-list", "game-mode-details__rewards-winning-list" and
/// "game-mode-details__rewards-losing-list". A list without entries goes with its heading, which is
/// its parent. Where the mode has a leaderboard, "game-mode-details__rank-rewards-button" leads to
/// its rewards.
class GameModeDetailsView : public VisualElementWithEditorConfigSwitch<GameModeData> {
protected:
    bool OnDataSourceChanged(GameModeData* mode) override;
};

struct GameModeDetailsModalData : ScreenData {
    GameModeDetailsModalData() = default;
    explicit GameModeDetailsModalData(GameModeData::Ptr gameMode) : GameMode(std::move(gameMode)) {}

    GameModeData::Ptr GameMode;
    StandardButtons Buttons;
};

/// The `GameModeDetailsView` in "game-mode-details-modal__details", and a `ButtonFlexRow` in
/// "game-mode-details-modal__button-row".
class GameModeDetailsModal : public DialogWithCloseTemplate<GameModeDetailsModalData> {
public:
    /// With an action there is a button for it, which closes the modal first.
    static void Show(GameModeData::Ptr gameMode,
                     std::function<void(const std::string& id)> play = {},
                     const std::string& playLabel = {});

protected:
    void OnInit() override;
};

}  // namespace ui
