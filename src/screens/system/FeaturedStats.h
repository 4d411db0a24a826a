#pragma once

#include "base/Task.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/widgets/texts/Explanation.h"

namespace ui {

/// What a player has reached: the power of his best heroes, how many there are, and the fights won,
/// in the `StatGroup`s "stat-power", "stat-legends" and "stat-wins". A stat is empty until it is
/// known. Of other players only their fights are.
class FeaturedStats final : public VisualElementWithSubscriptions {
public:
    /// As of the next attach; empty for the local player.
    std::string PlayerId;

protected:
    void Bind() override;
    void OnAttach() override;

private:
    base::Task<> FetchFightsWon(std::string playerId);

    std::vector<std::unique_ptr<Explanation>> _explanations;
};

}  // namespace ui
