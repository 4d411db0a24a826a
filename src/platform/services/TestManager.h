#pragma once

#include <optional>
#include <vector>

#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "zek/assets/test/client/test.pb.h"
#include "zek/services/test/common/test.client.h"

namespace platform {

/// The platform's own test service: its methods try errors, streams, repeated calls and pushes.
/// Only a config that lists this manager has it.
class TestManager : public Manager {
public:
    using ClientData = zek::assets::test::client::ClientData;

    explicit TestManager(platform::Root& root) : Manager(root, "testdata"), Client{root.CallInvoker()} {}
    void Init() override { _assets.emplace(*this); }
    base::Task<> Shut() override {
        _assets.reset();
        co_return;
    }

    /// After `Init`.
    auto TestAssetsAsObservable() const { return _assets->AllValues(); }

    const zek::services::test::common::TestServiceClient Client;

private:
    std::optional<TypedAssetBehaviorSubject<ClientData>> _assets;
};

}  // namespace platform
