#pragma once

#include "base/DisposableCollection.h"
#include "engine/core/Component.h"

namespace engine {

/// A component with subscriptions that end when it is destroyed.
class SceneBehaviourWithSubscriptions : public Component, public base::IWithSubscriptions {
public:
    void ClearSubscriptions() final { Subs.Clear(); }

    void OnDestroy() override { Dispose(); }
    /// Overridden to release more; calls the base's.
    virtual void Dispose() { ClearSubscriptions(); }

protected:
    base::DisposableCollection Subs;
};

}  // namespace engine
