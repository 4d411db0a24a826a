#pragma once

#include "base/DisposableCollection.h"
#include "engine/core/Component.h"

namespace engine {

/// A component whose subscriptions end when it is destroyed.
class SceneBehaviourWithSubscriptions : public Component, public base::IWithSubscriptions {
public:
    void ClearSubscriptions() final { Subs.Clear(); }

    void OnDestroy() override { Dispose(); }
    /// Override this to release more; call the base class's version as well.
    virtual void Dispose() { ClearSubscriptions(); }

protected:
    base::DisposableCollection Subs;
};

}  // namespace engine
