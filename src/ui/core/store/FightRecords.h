#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/FP.h"
#include "base/UtcTime.h"

namespace economy {
class ExchangeResult;
}

namespace ui {

/// An entry of the list of objectives beside a fight.
struct Objective {
    std::string Name;
    bool IsCompleted = false;

    bool operator==(const Objective&) const = default;
};

/// A fighter's data for the HUD and the screens before a fight. Images are given by their asset
/// keys.
struct PresentableFighterData {
    std::string Portrait;
    std::string HudPortraitLeft, HudPortraitRight;
    std::vector<std::string> AltPortrait;
    std::string SpecialSlot1, SpecialSlot2;
    /// True if the icons of the special moves couldn't be found.
    bool UseDefaultSpecials = false;
    std::string Name;
};

/// Both sides of a fight. A side with a single fighter has no bench.
struct PresentableFightData {
    using Fighter = std::optional<PresentableFighterData>;

    Fighter LeftMain, LeftBench, RightMain, RightBench;
    std::optional<base::Ticks> TimeLimit;
    base::FP TimeLimitSeconds;
    std::string LeftPlayerName, RightPlayerName;
};

/// A statistic of a fight, formatted for the player.
struct GameStat {
    std::string StatLabel, StatValue;

    bool operator==(const GameStat&) const = default;
};

/// A part of a fight's rewards that waits to be shown by a later screen. See
/// `PendingFightTransactions`.
struct PendingFightTransaction {
    using TransactionPtr = std::shared_ptr<const economy::ExchangeResult>;

    PendingFightTransaction(std::string extractName, std::string fightType,
                            TransactionPtr transaction);

    const std::string Id;  ///< 32 hexadecimal digits
    const std::string ExtractName;
    const std::string FightType;
    const TransactionPtr Transaction;
    const base::UtcTime QueuedAtUtc;
};

using PendingFightTransactionPtr = std::shared_ptr<const PendingFightTransaction>;

}  // namespace ui
