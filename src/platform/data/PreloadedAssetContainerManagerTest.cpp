/*
 * Runs a small library manager in a test client, once with assets that load and once with a client
 * that shuts down during the wait.
 */
#include "platform/data/PreloadedAssetContainerManager.h"

#include <gtest/gtest.h>

#include "base/MainThread.h"
#include "base/Text.h"
#include "platform/testing/TestClient.h"
#include "zek/assets/localization/common/localization.pb.h"

namespace platform {
namespace {

using zek::assets::localization::common::Language;
using zek::assets::localization::common::Term;

class Library : public PreloadedAssetContainerManager {
public:
    explicit Library(platform::Root& root) : PreloadedAssetContainerManager(root, "library") {}
    // Creating the subject looks up the `AssetManager` through the root, which must therefore have
    // one by now.
    void Init() override { _assets.emplace(*this); }

private:
    const AssetBehaviorSubject& AssetsSubject() const override { return *_assets; }

    std::optional<AssetBehaviorSubject> _assets;
};

TEST(PreloadedAssetContainerManager, FindsAssetsByPath) {
    TestClient client({CreateManager<Library>});
    // Besides two real matches, the ids include the folder's own name and a sibling that merely
    // starts with the same letters.
    for (const char* id : {"abilities/punch", "abilities", "abilitiesx/kick", "abilities/Kick#2"}) {
        client.Assets.Put("library", id, Term());
    }
    // The library names no message type for its subject, so the test registers those of the file
    // that declares `Term`.
    client.Get<AssetManager>().AddTypes(*Term::descriptor()->file());
    auto& library = client.Get<Library>();
    const auto preloaded = library.PreloadAll();
    client.LoadAssets();
    preloaded.Get();

    // Paths come in the order of the character codes, which puts "K" before "p".
    EXPECT_EQ(base::Join(library.GetAssetPaths("abilities"), " "),
              "zek://abilities/Kick#2 zek://abilities/punch");
    for (const std::string& path : library.GetAssetPaths("abilities")) {
        EXPECT_NE(library.Load<Term>(path), nullptr) << path;
    }
    EXPECT_EQ(library.Load("zek://abilities/punch"), library.Load("abilities/punch"));
    EXPECT_EQ(library.Load<Language>("abilities/punch"), nullptr);
    // Lookups are case-sensitive, and the "#2" belongs to the id.
    EXPECT_EQ(library.Load("abilities/kick"), nullptr);
}

TEST(PreloadedAssetContainerManager, GivesUpWhenTheClientShutsDown) {
    base::Task<> preloaded;
    std::weak_ptr<Root> root;
    {
        TestClient client({CreateManager<Library>});
        // The assets are never loaded here, so the preload is still waiting when the end of the
        // block destroys the client.
        preloaded = client.Get<Library>().PreloadAll();
        root = client.Root;
    }
    base::MainThread::Pump();
    EXPECT_THROW(preloaded.Get(), base::CancelledError);
    // The cancelled coroutine must not keep the root alive.
    EXPECT_TRUE(root.expired());
}

}  // namespace
}  // namespace platform
