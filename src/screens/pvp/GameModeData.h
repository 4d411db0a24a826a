#pragma once

#include "base/UtcTime.h"
#include "screens/fightsetup/GameModeOverrides.h"
#include "ui/widgets/buttons/GameModeSelectionButton.h"

namespace ui {

/// A PvP game mode as shown to the player.
class GameModeData : public GameModeSelectionButtonData {
public:
    using GameMode = GameModeOverrides::GameMode;
    using Ptr = std::shared_ptr<GameModeData>;

    /// The mode ends at its configured end time or at `assetEndDate`, whichever is earlier.
    static Ptr CreateFrom(const std::shared_ptr<const GameMode>& mode,
                          std::optional<base::UtcTime> assetEndDate);

    /// ID of the mode for duels against friends. It isn't configured on the server.
    static constexpr const char* DuelsId = "duels";
    static Ptr Duels();
    bool IsDuels() const { return Id() == DuelsId; }

    /// The mode's configuration; null for duels.
    std::shared_ptr<const GameMode> Mode;
    ui::GameModeOverrides GameModeOverrides;

    UI_PROP(std::string, Id)
    UI_PROP(std::string, OpponentPlayerName)  ///< the friend to challenge; only for duels
};
using GameModes = std::vector<GameModeData::Ptr>;

}  // namespace ui
