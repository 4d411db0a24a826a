#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "economy/brokerage/ExchangeResult.h"

namespace platform {
class Root;
}

namespace heroes {

/// A hero who came out of a summon, and what came along.
struct SummonPull {
    economy::LedgerResultPtr CharacterEntry;
    bool IsDupe = false;  ///< the player had the hero already
    std::vector<economy::LedgerResultPtr> AssignedSpecialMoves;
    std::vector<economy::LedgerResultPtr> SpecialMoveTokens;
    std::vector<economy::LedgerResultPtr> DupeCurrencies;
    int32_t OldOverSurge = 0;
    int32_t NewOverSurge = 0;

    const std::string& CharacterTemplateID() const { return CharacterEntry->ID(); }
    bool HasOverTypeChanged() const { return OldOverSurge != NewOverSurge; }
};

namespace SummonUtils {

/// In the order in which they came; none for a null transaction.
std::vector<SummonPull> ExtractCharacterPulls(platform::Root& root,
                                              const economy::ExchangeResultPtr& transaction);

}  // namespace SummonUtils

}  // namespace heroes
