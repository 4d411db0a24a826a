/*
 * Declares the operations that load one asset, enter a scene or report a failure, each driven
 * through the overridden hooks of `AssetOperation`. The asset load collects its intermediate
 * results in fields: the bundle fetch, the prepared content, the handles of references and finally
 * the object. The scene operation holds just the handle of its template and forwards progress,
 * waiting and release to it.
 */
#pragma once

#include <memory>

#include "engine/assets/AssetOperation.h"
#include "engine/assets/AssetSystem.h"
#include "engine/assets/ReadAsset.h"

namespace engine {

/// Loads one asset, after those that it refers to.
class LoadAssetOperation final : public AssetOperation {
public:
    explicit LoadAssetOperation(LocationPtr location) : _location(std::move(location)) {}
    std::string DebugName() const override { return _location->PrimaryKey(); }

protected:
    void Execute() override;
    void Destroy() override;
    float Progress() const override;
    void InvokeWaitForCompletion() override;

private:
    void FetchBundle();
    void Step();
    void Finish(PreparedAsset prepared);

    const LocationPtr _location;
    std::shared_ptr<BundleFetch> _bundle;
    bool _isAnew = false;  // the next fetch replaces a damaged bundle
    // The result of the slow first reading step, which becomes an asset only in the second one.
    base::Task<std::unique_ptr<PreparedAsset>> _prepared;
    std::vector<AssetHandle<Object>> _references;
    std::unique_ptr<Object> _asset;
    base::Subscription _waiting;
};

/// Loads a scene's template and enters a clone of it.
class LoadSceneOperation final : public AssetOperation {
public:
    LoadSceneOperation(std::string key, bool additive)
        : _key(std::move(key)), _additive(additive) {}
    std::string DebugName() const override { return "scene " + _key; }

protected:
    void Execute() override;
    void Destroy() override { _template.Release(); }
    // Counts the loading of the template only, not the cloning.
    float Progress() const override { return _template.Percent(); }
    void InvokeWaitForCompletion() override { _template.Wait(); }

private:
    void Enter();

    const std::string _key;
    const bool _additive;
    AssetHandle<NodeAsset> _template;
};

/// An operation that fails as soon as it starts.
class FailedOperation final : public AssetOperation {
public:
    // An `exception_ptr` keeps the type of the error until `Execute` passes it to `Fail`.
    explicit FailedOperation(std::exception_ptr error) : _error(std::move(error)) {}
    std::string DebugName() const override { return "a load with an invalid key"; }

protected:
    void Execute() override { Fail(_error); }
    // Empty because `Execute` fails without starting any work to wait for.
    void InvokeWaitForCompletion() override {}

private:
    const std::exception_ptr _error;
};

}  // namespace engine
