#pragma once

#include <memory>

namespace platform {

/// A request to change the state of a store. Reducers are matched by an action's exact class.
struct ReduxAction {
    virtual ~ReduxAction() = default;
};

using ActionPtr = std::shared_ptr<const ReduxAction>;

/// Dispatched once by each new store.
struct InitializeStoreAction : ReduxAction {};

}  // namespace platform
