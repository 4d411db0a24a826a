#pragma once

#include <optional>

#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "platform/localization/ClientStringsManager.h"

namespace platform {

/// Passes the strings in the config data to the `ClientStringsManager`.
class ClientStringsAssetManager : public Manager {
public:
    explicit ClientStringsAssetManager(platform::Root& root) : Manager(root, "client_strings") {}

    void Init() override;
    base::Task<> Shut() override;

private:
    std::optional<TypedAssetBehaviorSubject<ClientStringsManager::StringForLookupBank>> _banks;
    base::Subscription _subscription;
};

}  // namespace platform
