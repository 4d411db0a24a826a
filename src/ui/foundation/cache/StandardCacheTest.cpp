/*
 * Tests the asset cache and the image elements and named caches built around it. The cache tests
 * run short command scripts and compare the exact order of logged events and callbacks. The image
 * tests put elements into a test interface, run frames until loading ends, and then look at the
 * readiness and the picture of each element. The image caches come from a shared manager, so the
 * test of named caches depends on the order of its setups and releases.
 */
#include "ui/foundation/cache/StandardCache.h"

#include <gtest/gtest.h>

#include "base/Exception.h"
#include "base/Files.h"
#include "base/Text.h"
#include "base/Unhandled.h"
#include "localserver/ContentServer.h"
#include "toolkit/look/Image.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/cache/AsyncCaches.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/cache/CacheDiagnostics.h"

namespace ui {
namespace {

/// Runs frames until the cache has finished loading.
void Finish(TestInterface& test, const StandardCache& cache) {
    // The loop relies on the subscription delivering the current count at once. Without that,
    // `loading` would stay 0 and no frame would run.
    int loading = 0;
    const auto counting = cache.NumLoading().Subscribe([&](int now) { loading = now; });
    while (loading > 0) test.Application.Run(1);
}

// Writes the events into one string in the order in which they arrive, each followed by a blank.
// That is why the expected texts end with a blank too.
struct Trace : IAsyncCacheLogger {
    std::string Text;
    void Add(const char* what, const std::string& key) { Text += what + key + " "; }
    void OnLoadStarted(const std::string& key) override { Add("start:", key); }
    void OnLoadCompleted(const std::string& key) override { Add("end:", key); }
    void OnCacheHit(const std::string& key) override { Add("hit:", key); }
    void OnRemove(const std::string& key) override { Add("remove:", key); }
    void OnAddToWarm(const std::string& key) override { Add("warm:", key); }
    void OnRemoveFromWarm(const std::string& key) override { Add("unwarm:", key); }
    void OnEvictFromWarm(const std::string& key) override { Add("evict:", key); }
};

TEST(StandardCache, SharesLoadsAndKeepsTheAssetReleasedLast) {
    TestInterface test;
    // "+A" requests a key, "-A" releases it, and "." waits for all loads. The cache has room for
    // one unused asset.
    const struct {
        // In the third case both assets are loaded and then released. Releasing base.css makes two
        // warm assets where one is allowed, so Main, released earlier, goes: first "remove:" as
        // its entry is erased, then "evict:". In the case where Main is evicted while it is
        // loading, neither "end:Main" nor "got:Main" may follow.
        const char *Commands, *Expected;
    } cases[] = {
        {"+Main +Main .", "start:Main end:Main got:Main got:Main "},
        {"+Main . +Main", "start:Main end:Main got:Main hit:Main got:Main "},
        {"+Main . +base.css . -Main -base.css",
         "start:Main end:Main got:Main start:base.css end:base.css got:base.css warm:Main "
         "warm:base.css remove:Main evict:Main "},
        {"+Main . -Main +Main",
         "start:Main end:Main got:Main warm:Main unwarm:Main hit:Main "
         "got:Main "},
        // An asset that is requested again while it is being loaded isn't loaded twice.
        {"+Main -Main +Main .", "start:Main warm:Main unwarm:Main end:Main got:Main "},
        {"+Main -Main +base.css -base.css .",
         "start:Main warm:Main start:base.css warm:base.css remove:Main evict:Main end:base.css "},
        {"+none . +none", "start:none end:none none:none hit:none none:none "},
        {"-Main", ""},
    };
    for (const auto& [commands, expected] : cases) {
        SCOPED_TRACE(commands);
        const auto trace = std::make_shared<Trace>();
        // Each case starts with an empty cache. The text is compared while the cache still exists,
        // so the "remove:" events of its destructor aren't part of the expectations.
        StandardCache cache("test", 1, trace);
        for (const std::string_view command : base::Split(commands, ' ')) {
            const std::string key(command.substr(1));
            if (command == ".") Finish(test, cache);
            if (command[0] == '-') cache.Release(key);
            // Releases and waits are done by now. The rest of the loop is for requests only.
            if (command[0] != '+') continue;
            // The callback writes to the same trace as the logger, which also checks that "end:"
            // comes before "got:" and that a hit is logged before its callback runs.
            cache.Load(key, [&](const std::string& loaded, engine::Object* asset) {
                trace->Add(asset ? "got:" : "none:", loaded);
            });
        }
        EXPECT_EQ(trace->Text, expected);
    }
}

// Both requests wait for the same load, and the one that throws is queued first. The second is
// reached only because the cache catches errors separately for each callback.
TEST(StandardCache, AFailingCallbackDoesNotAffectTheOthers) {
    TestInterface test;
    std::string reported;
    // Keeps the handler that was replaced. It has to be put back before the test ends, because the
    // new one refers to the local `reported`.
    const auto handler =
        base::SetUnhandledHandler([&](const std::exception_ptr& error, std::string_view) {
            reported = base::MessageOf(error);
        });
    StandardCache cache("test", 1);
    bool told = false;
    cache.Load("Main", [](auto&, auto*) { throw base::InvalidOperationError("no"); });
    cache.Load("Main", [&](auto&, auto*) { told = true; });
    Finish(test, cache);
    base::SetUnhandledHandler(handler);
    EXPECT_TRUE(told);
    EXPECT_EQ(reported, "no");
}

TEST(AsyncImageCacheManager, KeepsANamedCacheWhileItIsUsed) {
    TestInterface test;
    auto& manager = AsyncImageCacheManager::Get();
    // Asking for a cache that hasn't been set up creates it with a capacity of 1.
    EXPECT_EQ(manager.GetCache("HUD").WarmCapacity(), 1);
    EXPECT_EQ(manager.SetupCache("HUD", 20).WarmCapacity(), 1) << "the cache already existed";
    // This is the second setup, so two releases are needed. After the first one the cache still
    // has its capacity of 1; after the second it is gone, and a new setup can give it 20.
    manager.SetupCache("HUD", 20);
    manager.ReleaseCache("HUD");
    EXPECT_EQ(manager.GetCache("HUD").WarmCapacity(), 1);
    manager.ReleaseCache("HUD");
    EXPECT_EQ(manager.SetupCache("HUD", 20).WarmCapacity(), 20);

    // Visible, loading and preloaded images may outlive their cache.
    toolkit::Panel& panel = test.Interface.PanelOf({});
    // The cache is released first while the picture may still be loading, then after it has been
    // loaded. In both rounds the preload ends and the image gives up its key only afterwards, so
    // neither step may depend on the cache still being there.
    for (const bool loaded : {false, true}) {
        const auto image = std::make_shared<AsyncImage>();
        image->CacheName = "HUD";
        image->SetImageKey("game-logo");
        panel.Root().Add(image);
        base::Subscription preloaded = manager.GetCache("HUD").PreloadImage("game-logo");
        if (loaded) Finish(test, manager.GetCache("HUD"));
        manager.ReleaseCache(manager.GetCache("HUD"));
        preloaded.End();
        image->SetImageKey("");
        image->RemoveFromHierarchy();
    }
}

TEST(AsyncImage, DownloadsAnExternalPictureOnlyOnce) {
    TestInterface test;
    base::TestFolder folder;
    // The size of 4 by 2 is checked below to tell that the picture shown is the downloaded one.
    base::WriteFile(folder / "coin.png", engine::EncodePng(engine::Image(4, 2)));
    base::WriteFile(folder / "text.png", "this is no picture");
    localserver::ContentServer server(folder.Path());
    toolkit::Panel& panel = test.Interface.PanelOf({});
    const auto show = [&](const std::string& key) {
        const auto image = std::make_shared<AsyncImage>();
        image->SetImageKey(key);
        panel.Root().Add(image);
        return image;
    };
    const std::string coin = server.Url("/coin.png");
    const auto first = show(coin), second = show(coin), broken = show(server.Url("/text.png"));
    // This image leaves the panel before any frame has run, so it must not receive the picture
    // when the shared download ends.
    const auto left = show(coin);
    EXPECT_EQ(first->ReadinessStatus().Status(), ReadinessState::NotReady);
    left->RemoveFromHierarchy();
    // The broken picture has to become ready as well, or this loop would not end. `left` isn't
    // waited for.
    for (const auto& image : {first, second, broken}) {
        while (image->ReadinessStatus().Status() != ReadinessState::Ready) test.Application.Run(1);
    }
    const auto shown = [](const auto& image) { return image->InlineStyle().BackgroundImage(); };
    // Stops the test here if there is no picture, as the next line dereferences it.
    ASSERT_TRUE(shown(first));
    EXPECT_EQ(shown(first)->Size(), toolkit::Vector2(4, 2));
    // Compares the pictures themselves, not their sizes: both elements must share one object.
    EXPECT_EQ(shown(first), shown(second));
    EXPECT_FALSE(shown(broken));
    EXPECT_FALSE(shown(left));
    // No frame runs between adding this image and reading its picture, so the picture has to come
    // straight from the cache.
    EXPECT_EQ(shown(show(coin)), shown(first)) << "must be shown immediately";
}

TEST(AsyncImage, ARebuiltListShowsItsImagesAtOnce) {
    TestInterface test;
    toolkit::Element& list = test.Interface.PanelOf({}).Root();
    const auto build = [&] {
        // The old images leave the panel before the new ones are added. The pictures therefore
        // have to outlast the moment in which no element shows them.
        list.Clear();
        for (const char* const key : {"game-logo", "default_base_portrait", "game-logo"}) {
            const auto image = std::make_shared<AsyncImage>();
            image->SetImageKey(key);
            list.Add(image);
        }
    };
    build();
    test.LoadPictures(list);
    build();
    // Checked right after the second build, without running a frame.
    EXPECT_FALSE(std::ranges::any_of(list.All<AsyncImage>(), &AsyncImage::IsLoading));
}

// Clears the key before any frame has run, for a catalog asset and for an external picture. With
// `isAway` the element is detached at that moment, so the state must also be right when it is
// attached again.
TEST(AsyncImage, AClearedImageIsReady) {
    TestInterface test;
    toolkit::Panel& panel = test.Interface.PanelOf({});
    for (const char* const key : {"game-logo", "https://127.0.0.1:1/coin.png"}) {
        for (const bool isAway : {false, true}) {
            const auto image = std::make_shared<AsyncImage>();
            panel.Root().Add(image);
            image->SetImageKey(key);
            if (isAway) image->RemoveFromHierarchy();
            image->SetImageKey("");
            panel.Root().Add(image);
            EXPECT_EQ(image->ReadinessStatus().Status(), ReadinessState::Ready) << key;
        }
    }
}

TEST(AsyncImageCacheStats, FormatsBytes) {
    // The values lie around the steps of 1024: 1023 is still given in bytes, and 1536 / 1024 gives
    // 1.5 KB. TB is the largest unit, so 2^50 bytes are 2^50 / 2^40 = 1024 TB.
    const std::pair<int64_t, const char*> cases[] = {{1023, "1023 B"},
                                                     {1024, "1 KB"},
                                                     {1536, "1.5 KB"},
                                                     {int64_t{1} << 20, "1 MB"},
                                                     {int64_t{1} << 50, "1024 TB"}};
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(AsyncImageCacheStats::FormatBytes(bytes), text);
    }
}

}  // namespace
}  // namespace ui
