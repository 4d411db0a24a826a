#pragma once

#include <memory>

#include "base/Subscription.h"
#include "devtools/fightsim/FightSim.h"
#include "engine/core/Component.h"
#include "toolkit/core/Element.h"

namespace devtools {

/// Shows the progress and the results of a batch of fights on the whole screen.
class FightSimWindow final : public engine::Component {
public:
    /// Opens a window that persists across scene changes.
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
