#pragma once

#include <memory>

#include "base/Subscription.h"
#include "devtools/fightsim/FightSim.h"
#include "engine/core/Component.h"
#include "toolkit/core/Element.h"

namespace devtools {

/// Shows how a batch of fights goes, over the whole screen.
class FightSimWindow final : public engine::Component {
public:
    /// Opens one that outlives all scenes.
    static FightSimWindow& Open(std::shared_ptr<const FightSim> batch);

    void OnEnable() override;
    void OnDisable() override { _status = {}; }

private:
    void Show(const std::string& status);

    std::shared_ptr<const FightSim> _batch;
    toolkit::ElementPtr _root;
    base::Subscription _status;
};

}  // namespace devtools
