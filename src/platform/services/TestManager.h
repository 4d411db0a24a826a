#pragma once

#include <optional>
#include <vector>

#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "zek/assets/test/client/test.pb.h"
#include "zek/services/test/common/test.client.h"

namespace platform {

/// Provides the platform's test service, whose methods test errors, streams, retries and pushes.
/// Available only if the config lists this manager.
class TestManager : public Manager {
public:
    using ClientData = zek::assets::test::client::ClientData;

    explicit TestManager(platform::Root& root)
        : Manager(root, "testdata"), Client{root.CallInvoker()} {}
    void Init() override { _assets.emplace(*this); }
    base::Task<> Shut() override {
        _assets.reset();
        co_return;
    }

    /// Call this only after `Init`.
    auto TestAssetsAsObservable() const { return _assets->AllValues(); }

    const zek::services::test::common::TestServiceClient Client;

private:
    std::optional<TypedAssetBehaviorSubject<ClientData>> _assets;
};

}  // namespace platform
