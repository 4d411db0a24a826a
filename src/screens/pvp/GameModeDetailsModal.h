#pragma once

#include "screens/pvp/GameModeData.h"
#include "ui/modals/DialogWithCloseTemplate.h"

namespace ui {

/// Shows everything about a game mode. The document binds the texts and the picture. The rules are
/// in "game-mode-details__rules-display"; costs and rewards are in
/// "game-mode-details__entry-cost-list", "game-mode-details__rewards-winning-list" and
/// "game-mode-details__rewards-losing-list". An empty list is hidden together with its parent,
/// which contains the heading. If the mode has a leaderboard,
/// "game-mode-details__rank-rewards-button" opens its rewards.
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

/// Contains a `GameModeDetailsView` in "game-mode-details-modal__details" and a `ButtonFlexRow` in
/// "game-mode-details-modal__button-row".
class GameModeDetailsModal : public DialogWithCloseTemplate<GameModeDetailsModalData> {
public:
    /// If `play` is set, the modal has a button labeled `playLabel` that closes the modal and then
    /// calls `play` with the mode's ID.
    static void Show(GameModeData::Ptr gameMode,
                     std::function<void(const std::string& id)> play = {},
                     const std::string& playLabel = {});

protected:
    void OnInit() override;
};

}  // namespace ui
