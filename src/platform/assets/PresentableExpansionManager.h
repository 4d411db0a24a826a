#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "base/SingletonWithObservable.h"
#include "base/Subscription.h"
#include "zek/assets/providers/common/data.fwd.h"

namespace platform {

class WithPresentablesContainer;

/// Finds the objects to which presentables refer. Each feature with such objects registers a
/// provider.
class PresentableExpansionManager
    : public base::SingletonWithObservable<PresentableExpansionManager>,
      public std::enable_shared_from_this<PresentableExpansionManager> {
public:
    using ProviderTypeData = zek::assets::providers::common::ProviderTypeData;
    using Container = std::shared_ptr<const WithPresentablesContainer>;
    /// Returns the object to which the presentable refers, or null if it belongs to another
    /// feature.
    using Provider = std::function<Container(const ProviderTypeData& presentable)>;

    base::Subscription RegisterPresentableExpansionProvider(Provider provider);

    /// Returns the objects found by all providers, in the order of their registration.
    std::vector<Container> GetExpandedContainers(const ProviderTypeData& presentable) const;

private:
    mutable std::mutex _providersLock;
    std::vector<std::shared_ptr<const Provider>> _providers;
};

}  // namespace platform
