#pragma once

#include "base/UtcTime.h"
#include "screens/fightsetup/GameModeOverrides.h"
#include "ui/widgets/buttons/GameModeSelectionButton.h"

namespace ui {

/// A way to play against others, as the player sees it.
class GameModeData : public GameModeSelectionButtonData {
public:
    using GameMode = GameModeOverrides::GameMode;
    using Ptr = std::shared_ptr<GameModeData>;

    /// The mode ends with its asset, if that is earlier.
    static Ptr CreateFrom(const std::shared_ptr<const GameMode>& mode,
                          std::optional<base::UtcTime> assetEndDate);

    /// A duel against a friend, which no config has.
    static constexpr const char* DuelsId = "duels";
    static Ptr Duels();
    bool IsDuels() const { return Id() == DuelsId; }

    /// What config says; null for none.
    std::shared_ptr<const GameMode> Mode;
    ui::GameModeOverrides GameModeOverrides;

    UI_PROP(std::string, Id)
    UI_PROP(std::string, OpponentPlayerName)  ///< whom the player challenges
};
using GameModes = std::vector<GameModeData::Ptr>;

}  // namespace ui
