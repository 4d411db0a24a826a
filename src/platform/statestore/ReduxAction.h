#pragma once

#include <memory>

namespace platform {

/// What the state store is asked to do. Reducers are found by an action's exact class.
struct ReduxAction {
    virtual ~ReduxAction() = default;
};

using ActionPtr = std::shared_ptr<const ReduxAction>;

/// Dispatched once by each new store.
struct InitializeStoreAction : ReduxAction {};

}  // namespace platform
