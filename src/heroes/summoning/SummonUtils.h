#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "economy/brokerage/ExchangeResult.h"

namespace platform {
class Root;
}

namespace heroes {

/// A hero who came out of a summon, and everything that was given along with it.
struct SummonPull {
    economy::LedgerResultPtr CharacterEntry;
    bool IsDupe = false;  ///< the player already owned the hero
    std::vector<economy::LedgerResultPtr> AssignedSpecialMoves;
    std::vector<economy::LedgerResultPtr> SpecialMoveTokens;
    std::vector<economy::LedgerResultPtr> DupeCurrencies;
    int32_t OldOverSurge = 0;
    int32_t NewOverSurge = 0;

    const std::string& CharacterTemplateID() const { return CharacterEntry->ID(); }
    bool HasOverTypeChanged() const { return OldOverSurge != NewOverSurge; }
};

namespace SummonUtils {

/// Returns the heroes in the order in which they were summoned, or none if `transaction` is null.
std::vector<SummonPull> ExtractCharacterPulls(platform::Root& root,
                                              const economy::ExchangeResultPtr& transaction);

}  // namespace SummonUtils

}  // namespace heroes
