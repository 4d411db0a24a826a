#pragma once

#include "economy/brokerage/BrokerageEntry.h"
#include "heroes/roster/ICharacter.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// What can be won, in an `ItemContainer`. Where the player is to choose, the label "description"
/// says how many.
class FightRewards final : public VisualElementWithSubscriptions {
public:
    /// `rewards` may be null.
    void SetData(economy::BrokerageListPtr rewards, const std::string& title);
};

/// The heroes that are played most, in an `ItemContainer`.
class FightStats final : public VisualElementWithSubscriptions {
public:
    void SetData(const std::vector<heroes::ICharacterPtr>& topCharacters);
};

}  // namespace ui
