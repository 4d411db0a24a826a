#pragma once

#include "base/Task.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/widgets/texts/Explanation.h"

namespace ui {

/// Shows the power of a player's best heroes, the number of heroes and the fights won, in the
/// `StatGroup`s "stat-power", "stat-legends" and "stat-wins". Values are empty until they are
/// known. For other players only the fights won are shown.
class FeaturedStats final : public VisualElementWithSubscriptions {
public:
    /// Takes effect the next time the element is attached. Empty for the local player.
    std::string PlayerId;

protected:
    void Bind() override;
    void OnAttach() override;

private:
    base::Task<> FetchFightsWon(std::string playerId);

    std::vector<std::unique_ptr<Explanation>> _explanations;
};

}  // namespace ui
