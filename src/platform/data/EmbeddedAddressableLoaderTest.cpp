/*
 * Packs a one-line text file to disk, starts the engine's asset system on the result and reads the
 * string back by its id. This covers the path from the packers through the loader to the string
 * manager. Each step needs the output of the one before.
 */
#include "platform/data/EmbeddedAddressableLoader.h"

#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/MainThread.h"
#include "base/TestFolder.h"
#include "engine/assets/AddressableManager.h"
#include "engine/assets/AssetSystem.h"
#include "engine/assets/PackAssets.h"
#include "engine/core/World.h"
#include "localserver/PackConfig.h"
#include "platform/localization/ClientStringsManager.h"

namespace platform {
namespace {

TEST(EmbeddedAddressableLoader, FindsThePackedTexts) {
    const base::TestFolder folder;
    base::WriteFile(folder / "content/strings/en-US.txt", "ID_YES = Yes\n");
    base::WriteFile(folder / "content/assets.json",
                    R"({"bundles": {"texts": ["Packages/"]}, "shipped": ["texts"],
                        "labels": {}, "addresses": {}})");
    // Both packers use the same two folders, and the asset system below opens `out/app`.
    localserver::PackTexts(folder / "content", folder / "out");
    engine::PackAssets(folder / "content", folder / "out");

    engine::World world;
    const engine::AssetSystem system({folder / "out/app", "", folder / "cache"});
    // The test occupies the main thread, so it has to run the frames itself until the
    // initialization, and later the load, is done.
    const auto initialized = engine::AddressableManager::Instance().EnsureInitializationStarted();
    while (!initialized.IsDone()) base::MainThread::RunFrame();
    const auto loaded = ClientStringsManager::InitializeAndLoadEmbeddedStringBanks(
        std::make_shared<EmbeddedAddressableLoader>(),
        "Packages/com.marbolen.zek-trov.sdk-embedded", "en-US");
    while (!loaded.IsDone()) base::MainThread::RunFrame();
    // Throws if the load failed, which `IsDone` doesn't tell.
    loaded.Get();
    EXPECT_EQ(ClientStringsManager::Instance().GetStringForID("ID_YES"), "Yes");
    // These instances are shared by the whole process and would otherwise outlive the test.
    ClientStringsManager::Instance().Dispose();
    EmbeddedDataManager::Instance().Dispose();
}

}  // namespace
}  // namespace platform
