#pragma once

#include "economy/brokerage/BrokerageEntry.h"
#include "heroes/roster/ICharacter.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// Shows the possible rewards of a fight, in an `ItemContainer`. If the player can choose among
/// them, the label "description" says how many.
class FightRewards final : public VisualElementWithSubscriptions {
public:
    /// `rewards` may be null.
    void SetData(economy::BrokerageListPtr rewards, const std::string& title);
};

/// Shows the heroes that a player uses most, in an `ItemContainer`.
class FightStats final : public VisualElementWithSubscriptions {
public:
    void SetData(const std::vector<heroes::ICharacterPtr>& topCharacters);
};

}  // namespace ui
