#pragma once

#include "base/DisposableCollection.h"
#include "base/Observable.h"
#include "engine/core/Component.h"

namespace devtools {

/// The launcher, in which developers choose a server, an account, what to start and who fights. It
/// stands in the scene "selector", on the node with the tag of that name, beside the `UIDocument`
/// that it fills.
class SelectorScreen final : public engine::Component {
public:
    static constexpr const char* Tag = "selector";
    OBJECT_FIELDS(SelectorScreen, Component)

    /// Null outside of its scene.
    static SelectorScreen* Instance();

    /// Whether it can be seen and used.
    bool IsReady() const { return _isReady; }
    /// Whoever logs in or out publishes it here; then the launcher shows what can be started.
    const base::BehaviorSubject<bool> LoginStatus;

    void OnStart() override;

private:
    bool _isReady = false;
    base::DisposableCollection _subscriptions;
};

}  // namespace devtools
