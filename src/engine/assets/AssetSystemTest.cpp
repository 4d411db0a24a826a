/*
 * Exercises the asset system against a local content server. Tests pack a map of file texts with
 * `Content`, construct an `AssetSystem` from its settings, wait for initialization and then load
 * by key. They cause trouble either at the server, with faults and replaced answers, or in the
 * cached files on disk, and then look at results, errors, request counts and what is left in the
 * cache. `Content` is declared before the `AssetSystem` that uses it, so that the server outlives
 * its client. Some tests also replace the clock, so that long delays pass at once.
 */
#include "engine/assets/AssetSystem.h"

#include <gtest/gtest.h>
#include <sanitizer/allocator_interface.h>
#include <unistd.h>

#include <fstream>
#include <future>

#include "base/Clock.h"
#include "base/WorkerPool.h"
#include "base/testing/Waiting.h"
#include "engine/Application.h"
#include "engine/Components.h"
#include "engine/assets/AddressableManager.h"
#include "engine/assets/AssetErrors.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/BundleNameUtils.h"
#include "engine/assets/ContentTesting.h"
#include "engine/assets/ReadAsset.h"
#include "engine/audio/AudioBehaviours.h"
#include "engine/core/DataAsset.h"
#include "engine/device/Log.h"
#include "engine/graphics/PictureTesting.h"

namespace engine {
namespace {

using localserver::Fault;
using namespace std::chrono_literals;

// A data asset whose only field refers to another asset, so that loading it needs that asset's
// bundle too. Tests that load one from JSON first register the class with `DataAssetClasses::Add`,
// because the JSON names it as a string.
struct Letter final : DataAsset {
    Ref<BytesAsset> Text;
    OBJECT_FIELDS(Letter, DataAsset, Text)
};

// The files lie in three folders, and each folder becomes a bundle of its own. A fault in the
// bundle of "texts" therefore hits the text that the letter refers to, but not the letter itself.
const std::map<std::string, std::string> Letters{
    {"texts/a.txt", "hello"},
    {"data/letter.data.json", R"({"class": "Letter", "Text": "texts/a"})"},
    {"layouts/page.xml", "<page/>"}};

/// A scene with a golden pyramid and the game's music, and everything that these need.
std::map<std::string, std::string> SceneContent() {
    // The mesh has two lists of triangles, in the order of the renderer's two materials: the four
    // sides that meet in vertex 4, at height 1.4, are gold, and the base is slate.
    std::map<std::string, std::string> files{
        {"scenes/empty.scene.json", R"({"name": "empty"})"},
        {"models/pyramid.mesh.json", R"({
            "positions": [-1, 0, -1, 1, 0, -1, 1, 0, 1, -1, 0, 1, 0, 1.4, 0],
            "triangles": [[0, 4, 1, 1, 4, 2, 2, 4, 3, 3, 4, 0], [0, 1, 2, 0, 2, 3]]})"},
        {"materials/gold.material.json",
         R"({"shader": "shaders/Lit", "properties": {"_BaseColor": [0.95, 0.66, 0.18, 1]}})"},
        {"materials/slate.material.json",
         R"({"shader": "shaders/Lit", "properties": {"_BaseColor": [0.16, 0.2, 0.29, 1]}})"},
        {"scenes/tomb.scene.json", R"({"name": "tomb", "children": [
            {"name": "Camera", "tag": "MainCamera", "position": [0, 1.5, -4], "rotation": [14, 0, 0],
             "components": [{"class": "Camera", "FieldOfView": 45}]},
            {"name": "Sun", "rotation": [40, 35, 0],
             "components": [{"class": "Light", "Color": [1, 0.94, 0.82, 1]}]},
            {"name": "Pyramid", "rotation": [0, 30, 0],
             "components": [{"class": "MeshRenderer", "Mesh": "models/pyramid",
                             "SharedMaterials": ["materials/gold", "materials/slate"]}]},
            {"name": "Sound", "components": [
                {"class": "AudioBankLoader", "Banks": ["sounds/Home"]},
                {"class": "AudioEventPlayer", "LinkedAudioEvent": "event:/Music/Music_Menu",
                 "PlayOnStart": true}]}]})"}};
    // Shaders and sounds are taken from the real content folder. The path is relative, so the test
    // has to run in the folder that contains "content".
    for (const char* const folder : {"shaders", "sounds"}) {
        const auto root = std::filesystem::path("content");
        for (const auto& file : std::filesystem::recursive_directory_iterator(root / folder)) {
            if (!file.is_regular_file()) continue;
            // The key loses the leading "content/", so that it matches references such as
            // "shaders/Lit" in the JSON above.
            files[file.path().lexically_relative(root)] = base::ReadFile(file.path());
        }
    }
    return files;
}

// Needs an existing `AssetSystem`. An offline start also counts as initialized, so this returns
// even if no catalog could be fetched; a cancelled start throws.
void Initialize() { base::Await(AddressableManager::Instance().EnsureInitializationStarted()); }

TEST(AssetSystem, ShowsASceneThatTheServerDelivers) {
    // Has to come before the scene is loaded, since the scene's JSON names its components by
    // class.
    RegisterComponents();
    Application application(
        {.Width = 320, .Height = 180, .Output = ApplicationSettings::Outputs::Offscreen});
    const Content content(SceneContent());
    AssetSystem assets(content.Settings());
    Initialize();
    Node::Create("Audio").AddComponent<AudioInitializer>();

    const auto tomb = assets.LoadScene("scenes/tomb");
    base::Await(tomb.Task());
    application.Run(10);
    EXPECT_TRUE(LooksLike(application.ReadScreen(), "engine/assets/AssetSystemTest.png"));
    while (AudioManager::Instance()->IsLoadingBanks()) base::MainThread::RunFrame();
    // The banks have to be loaded first, as in the loop above, or these frames could pass in
    // silence.
    application.Run(60);
    float loudest = 0;
    for (const float sample : application.TakeSound())
        loudest = std::max(loudest, std::abs(sample));
    EXPECT_GT(loudest, 0.01f);

    // Assets that have other holders outlive the scene.
    const Ref<Object> gold = assets.Load("materials/gold").Result();
    // The scene and this handle both hold the slate material. After the release, only the scene
    // does, and the material has to go with it. The handle of the gold material is dropped without
    // a release, which keeps that material loaded. The two `Ref` variables only observe: they turn
    // null when their object is gone.
    const auto slateHandle = assets.Load("materials/slate");
    const Ref<Object> slate = slateHandle.Result();
    slateHandle.Release();
    EXPECT_TRUE(gold && slate);
    assets.LoadScene("scenes/empty").Wait();
    application.Run(1);
    // Loading another scene also clears the result of the old scene's handle, although nobody
    // released it.
    EXPECT_EQ(tomb.Result(), nullptr);
    EXPECT_TRUE(gold);
    EXPECT_FALSE(slate);
}

TEST(PackAssets, NamesTheFileThatIsntValidJson) {
    try {
        // The second line begins with a space, so the quotation mark is in column 2, the colon in
        // column 9 and the unexpected brace in column 11.
        const std::map<std::string, std::string> damaged{
            {"data/letter.data.json", "{\n \"class\": }"}};
        const Content content(damaged);
        ADD_FAILURE();
    } catch (const base::FormatError& error) {
        EXPECT_TRUE(std::string_view(error.what())
                        .ends_with("data/letter.data.json: JSON line 2, column 11: syntax error"))
            << error.what();
    }
}

TEST(AssetSystem, KeepsOnlyOneCopyOfALoadedAssetInMemory) {
    // The limit below is 24 MiB for a text of 16 MiB. A second copy would bring the total to 32
    // MiB. The packed text hardly counts, because a single repeated letter compresses to very
    // little.
    constexpr size_t Size = 16 << 20;
    const Content content({{"texts/long.txt", std::string(Size, 'a')}});
    AssetSystem assets(content.Settings());
    Initialize();
    // Measured after the initialization, so that the catalog isn't counted.
    const size_t before = __sanitizer_get_current_allocated_bytes();
    const auto text = assets.Load("texts/long");
    Await(text.Task());
    EXPECT_TRUE(text.Result());
    EXPECT_LT(__sanitizer_get_current_allocated_bytes() - before, Size * 3 / 2);
}

TEST(AssetSystem, DownloadsABundleAgainThatIsDamagedWhileInUse) {
    const Content content({{"texts/a.txt", "hello"}, {"texts/b.txt", "world"}});
    AssetSystem assets(content.Settings());
    Initialize();
    const auto first = assets.Load("texts/a");  // keeps its bundle open
    Await(first.Task());
    // Both texts are in the same bundle, so this is also the file that the first load keeps open.
    const auto bundle = assets.Catalog().Locate("texts/b").front()->Dependencies.front();
    // Opening for input and output doesn't truncate the file. The write changes the existing file
    // in place, and thus also what the open bundle has mapped.
    std::fstream file(assets.Cache().PathOf(*bundle->Options),
                      std::ios::in | std::ios::out | std::ios::binary);
    // `Bundle::Pack` appends files in the order of their names, so the last byte belongs to
    // "texts/b.txt". The first text remains readable.
    file.seekp(-1, std::ios::end).put('?');
    file.close();
    const auto second = AssetHandle<BytesAsset>(assets.Load("texts/b"));
    Await(second.Task());
    ASSERT_TRUE(second.Result());
    EXPECT_EQ(second.Result()->Bytes, "world");
}

TEST(AssetSystem, DownloadsABundleAgainThatAnotherLoadHasDeleted) {
    const Content content(Letters);
    AssetSystem assets(content.Settings());
    Initialize();
    const auto load = [&] { return AssetHandle<BytesAsset>(assets.Load("texts/a")); };
    const auto first = load();
    base::Await(first.Task());
    // Without this, the bundle would stay open, and the second load wouldn't have to open the file
    // again.
    first.Release();
    std::promise<void> deleted;
    // A shared future, because several jobs wait for the same signal.
    const std::shared_future<void> wait = deleted.get_future();
    // Occupies the worker threads, so that the second load can't reach the file before it is
    // removed. `hardware_concurrency` may return 0, hence the minimum of 4.
    for (unsigned i = 0; i < std::max(4u, std::thread::hardware_concurrency()); ++i) {
        base::WorkerPool::Post([wait] { wait.wait(); });
    }
    const auto second = load();  // is going to open the cached bundle
    assets.Cache().Remove(*assets.Catalog().Locate("texts/a").front()->Dependencies[0]->Options);
    // Has to come before the wait below: the load can't proceed while the workers are blocked.
    deleted.set_value();
    base::Await(second.Task());
    ASSERT_TRUE(second.Result());
    EXPECT_EQ(second.Result()->Bytes, "hello");
}

TEST(AssetSystem, ReportsWhyADownloadFailed) {
    DataAssetClasses::Add<Letter>();
    // Each case breaks the bundle of the texts in one way, and names the kind of error and some
    // words that the message has to contain.
    const struct {
        const char* Name;
        std::function<void(Content&, const std::string& bundle)> Break;
        WebRequestResults Kind;
        const char* Words;
    } cases[] = {
        {"not there", [](Content& c, auto& b) { c.Server.SetFault(b, Fault::NotFound); },
         WebRequestResults::ProtocolError, "404"},
        {"broken off", [](Content& c, auto& b) { c.Server.SetFault(b, Fault::Cut); },
         WebRequestResults::ConnectionError, "Unable to load asset bundle"},
        {"altered",
         [](Content& c, auto& b) {
             std::string bytes = c.Read(b);
             // Flips one bit and leaves the size as it was, so that only the hash can reveal the
             // change.
             bytes.back() ^= 1;
             c.Server.Put(b, bytes);
         },
         WebRequestResults::DataProcessingError, "checksum"},
        {"endless",
         [](Content& c, auto& b) { c.Server.Put(b, c.Read(b) + std::string(1 << 20, 'x')); },
         WebRequestResults::ConnectionError, "too large"},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.Name);
        Content content(Letters);
        AssetSystem assets(content.Settings());
        Initialize();
        // Comes after the initialization, so the catalog still has the size and hash of the intact
        // bundle.
        each.Break(content, content.BundleOf("texts"));
        const auto letter = assets.Load("data/letter");
        letter.Wait();
        EXPECT_EQ(content.CachedBundles(), 1);  // only the letter's own bundle

        std::exception_ptr error = letter.Error();
        // Remains empty if the chain has no `RemoteProviderException`, and then the comparison
        // after the loop fails.
        std::optional<WebRequestResults> kind;
        while (error) {
            try {
                // The exchange clears `error`, so the loop ends unless a handler finds an inner
                // exception. A failed text is wrapped in the error of the letter that needs it, so
                // the cause may be several levels down.
                std::rethrow_exception(std::exchange(error, nullptr));
            } catch (const RemoteProviderException& failure) {
                kind = failure.Result.Kind;
                // `BundleOf` returns a path on the server, with a leading slash that the key
                // lacks.
                EXPECT_EQ("/" + failure.Location->PrimaryKey(), content.BundleOf("texts"));
                EXPECT_NE(std::string(failure.what()).find(each.Words), std::string::npos);
            } catch (const base::Exception& outer) {
                error = outer.Inner();
            }
        }
        EXPECT_EQ(kind, each.Kind);
    }
}

TEST(AssetSystem, ABrokenAssetAffectsOnlyItsDirectUsers) {
    DataAssetClasses::Add<Letter>();
    // No file provides "texts/none", so "data/broken", which uses it directly, has no result. The
    // list names the broken asset and the letter names the list, yet both of these load.
    const Content content(
        {{"data/broken.data.json", R"({"class": "Letter", "Text": "texts/none"})"},
         {"data/list.json", R"(["data/broken"])"},
         {"data/letter.data.json", R"({"class": "Letter", "Text": "data/list"})"}});
    AssetSystem assets(content.Settings());
    Initialize();
    for (const auto& [key, isThere] :
         {std::pair("data/broken", false), {"data/list", true}, {"data/letter", true}}) {
        const auto loaded = assets.Load(key);
        loaded.Wait();
        EXPECT_EQ(loaded.Result() != nullptr, isThere) << key;
    }
}

TEST(AssetSystem, UsesTheNewestAvailableCatalog) {
    const Content content(Letters);
    // Each call is like a new start of the program: the system is gone when the lambda returns,
    // and only the cache folder carries over. The tuple holds copies, since the manager goes with
    // the system.
    const auto state = [&](AssetSettings settings) {
        const AssetSystem assets(std::move(settings));
        Initialize();
        const auto& manager = AddressableManager::Instance();
        return std::tuple(manager.CatalogState(), manager.InitStats()->CatalogUpdated,
                          manager.InitStats()->CatalogHash);
    };
    AssetSettings settings = content.Settings();
    // Without a shipped catalog, the first offline start has none at all, which shows as an empty
    // hash.
    settings.ShippedFolder = "nowhere";
    AssetSettings offline = settings;
    offline.Url = "http://127.0.0.1:1";
    const std::string hash = content.Read("/catalog.hash");
    // The order matters, since each start finds what the previous ones left. First there is
    // nothing, then the catalog is fetched, then it is found to be current, and at last the cached
    // one serves offline.
    EXPECT_EQ(state(offline), std::tuple(CatalogState::StaleOffline, false, ""));
    EXPECT_EQ(state(settings), std::tuple(CatalogState::Ready, true, hash));
    EXPECT_EQ(state(settings), std::tuple(CatalogState::Ready, false, hash));
    EXPECT_EQ(state(offline), std::tuple(CatalogState::StaleOffline, false, hash));

    for (const auto& file : base::ListFiles(settings.CacheFolder)) {
        std::string text = base::ReadFile(file.Path);
        // Changes a byte in the middle of each cached file. The hash on the server is still the
        // same, so the catalog is fetched again only if the cached copy itself is checked.
        ++text[text.size() / 2];
        base::WriteFile(file.Path, text);
    }
    EXPECT_EQ(state(settings), std::tuple(CatalogState::Ready, true, hash));
}

TEST(AssetSystem, UsesNewerVersionsOfShippedBundles) {
    const std::vector<std::string> shipped{"texts"};
    // Two servers with different versions of the same bundle, which both ship with their app.
    const Content old({{"texts/a.txt", "old"}}, shipped), now({{"texts/a.txt", "new"}}, shipped);
    // Acts as an installed app with the old content, whose server has moved on: shipped files and
    // cache are those of `old`, and the address is that of `now`.
    AssetSettings online = old.Settings();
    online.Url = now.Settings().Url;
    AssetSettings offline = online;
    offline.Url = "http://127.0.0.1:1";
    const auto text = [](const AssetSettings& settings, bool load = true) {
        AssetSystem assets(settings);
        Initialize();
        if (!load) return std::string();
        const auto loaded = assets.Load("texts/a");
        loaded.Wait();
        // The cast gives null both for a failed load and for another type, and the result is then
        // "none".
        const auto* asset = dynamic_cast<const BytesAsset*>(loaded.Result());
        return asset ? asset->Bytes : "none";
    };
    EXPECT_EQ(text(offline), "old");
    text(online, false);  // fetches the new catalog, but not the new text
    // The new catalog is cached by now, but its text isn't and can't be fetched, so the shipped
    // version has to do.
    EXPECT_EQ(text(offline), "old");
    EXPECT_EQ(text(online), "new");
    EXPECT_EQ(text(offline), "new");
    EXPECT_EQ(old.CachedBundles(), 1);

    // Bundles that are in no catalog are deleted. Files that another running program is fetching
    // are kept.
    const auto bundles = online.CacheFolder / "bundles";
    base::WriteFile(bundles / "texts.older", "");
    // The name begins with a process id. The parent process is certainly running and isn't this
    // one, while no process has the id in the next line.
    base::WriteFile(bundles / "incoming" / (std::to_string(getppid()) + "-1"), "");
    base::WriteFile(bundles / "incoming" / "999999999-1", "");
    EXPECT_EQ(text(online), "new");
    // The new text and the file of the parent process. The other two are gone.
    EXPECT_EQ(old.CachedBundles(), 2);

    // The next version of the app ships with all of this.
    AssetSettings next = online;
    next.ShippedFolder = now.Settings().ShippedFolder;
    EXPECT_EQ(text(next), "new");
    // Cleaning up may still be going on in the worker pool, so the counts below wait for it.
    base::WorkerPool::WaitIdle();
    // Only the file of the parent process is left, since the new text now comes with the app. The
    // cached catalog has become superfluous too.
    EXPECT_EQ(old.CachedBundles(), 1);
    EXPECT_TRUE(base::ListFiles(next.CacheFolder).empty());
}

TEST(Catalog, RejectsPathsAsBundleNamesAndInvalidIndices) {
    // Size and index are inserted as raw JSON text, so that cases can use numbers that fit no
    // integer type, such as 1e300.
    const auto parse = [](const std::string& name, const std::string& size,
                          const std::string& bundle) {
        return Catalog::Parse(R"({"bundles": [{"name": ")" + name + R"(", "hash": "0", "size": )" +
                                  size + R"(, "shipped": true}], "assets": [{"file": "a", )" +
                                  R"("bundles": [)" + bundle + R"(], "references": [], )" +
                                  R"("keys": ["a"]}]})",
                              {}, {}, "http://x", "app");
    };
    // The valid catalog shows that each error below comes from the one value that differs from it.
    EXPECT_EQ(parse("a.bundle", "1", "0")->Keys().size(), 1);
    // The names are paths or empty, the sizes are negative or too large, and the last two indices
    // exceed 0, the only valid one for a single bundle.
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"../a", "1", "0"}, {"/etc/passwd", "1", "0"}, {"..", "1", "0"},    {"", "1", "0"},
        {"a", "-1", "0"},   {"a", "1e300", "0"},       {"a", "1", "1e300"}, {"a", "1", "1"}};
    for (const auto& [name, size, bundle] : cases) {
        EXPECT_THROW(parse(name, size, bundle), base::FormatError) << name << size << bundle;
    }
}

TEST(Bundle, RejectsInvalidOffsetsAndSizes) {
    const base::TestFolder folder;
    // No data follows the index, so even a single packed byte at offset 0 is out of range. The
    // last case isn't a list at all.
    for (const char* place : {"[1e300, 1, 1]", "[0, -1, 1]", "[0, 1, 1]", "[0.5, 0, 1]", "7"}) {
        const std::string index = std::string(R"({"a": )") + place + "}";
        base::WriteFile(folder / "bundle",
                        std::string{static_cast<char>(index.size()), 0, 0, 0} + index);
        EXPECT_THROW(Bundle(folder / "bundle"), base::FormatError) << place;
    }
}

TEST(AssetSystem, StopsWaitingForASlowUpdateCheckButNotForANewerCatalog) {
    for (const bool isCheckSlow : {true, false}) {
        SCOPED_TRACE(isCheckSlow);
        // Declared before `content`, because the server's answer refers to it and has to be
        // finished before it is destroyed.
        std::promise<void> release;
        Content content(Letters);
        if (isCheckSlow) {
            content.Server.SetFault("/catalog.hash", Fault::Stall);
        } else {
            content.Server.SetAnswer("/catalog.json", [&](const std::string&) {
                // A promise hands out its future only once, so this answer can serve a single
                // request.
                release.get_future().wait();
                return std::pair(200, content.Read("/catalog.json"));
            });
        }
        AssetSettings settings = content.Settings();
        settings.ShippedFolder = "nowhere";
        const AssetSystem assets(settings);
        base::TestClock clock;
        auto& manager = AddressableManager::Instance();
        // Only starts the initialization. `Initialize` would block here, as the server doesn't
        // answer yet.
        const auto done = manager.EnsureInitializationStarted();
        // The request for the hash comes first and the one for the catalog second. Moving the
        // clock before the awaited request is under way would test nothing.
        while (content.Server.Requests().size() < (isCheckSlow ? 1 : 2)) {
            base::MainThread::RunFrame();
        }
        // The check may take 8 seconds: at 7.9 it still goes on, and the 100 ms below end it. A
        // catalog that is known to be newer is awaited even after an hour.
        clock.Advance(isCheckSlow ? 7900ms : 1h);
        base::MainThread::RunFrame();
        EXPECT_EQ(manager.CatalogState(), CatalogState::Updating);
        clock.Advance(100ms);
        release.set_value();
        base::Await(done);
        EXPECT_EQ(manager.CatalogState(),
                  isCheckSlow ? CatalogState::StaleOffline : CatalogState::Ready);
    }
}

TEST(AssetSystem, CanBeDestroyedDuringInitialization) {
    Content content(Letters);
    for (const bool hasCatalog : {false, true}) {
        auto assets = std::make_unique<AssetSystem>(content.Settings());
        const auto starting = AddressableManager::Instance().EnsureInitializationStarted();
        // The first round destroys the system right after the start, the second one as soon as it
        // has a catalog.
        base::MainThread::PumpUntil(
            [&] { return !hasCatalog || !assets->Catalog().Location().empty(); });
        const bool hasStarted = starting.IsDone();  // it may end as soon as the catalog is there
        assets = nullptr;
        // The task outlives the system, and whoever still waits for it has to get an error instead
        // of waiting forever.
        if (!hasStarted) EXPECT_THROW(base::Await(starting), base::CancelledError);
    }
}

// Provides an initialized system with the files of `Letters`, and records the failures that the
// manager reports. The order of the members matters: the server comes first, and the subscriptions
// come last, so that they end before the counters and the manager are gone.
class AddressableManagerTest : public testing::Test {
protected:
    AddressableManagerTest() {
        DataAssetClasses::Add<Letter>();
        Initialize();
        _subs.Add(_manager.AssetLoadAttemptFailed().Subscribe(
            [this](const auto& failure) { Attempts = failure.Attempt; }));
        _subs.Add(_manager.AssetLoadFailed().Subscribe([this] { ++Failures; }));
    }

    Content Served{Letters};
    AssetSystem Assets{Served.Settings()};
    AddressableManager& _manager = Assets.Manager();
    // `Attempts` is the number of the latest failed attempt, not a sum. `Failures` counts the
    // loads that were given up.
    int Attempts = 0, Failures = 0;
    base::DisposableCollection _subs;
};

TEST_F(AddressableManagerTest, RetriesFailedDownloads) {
    base::TestClock clock;
    // The first two requests are cut off, so the third attempt succeeds.
    Served.Server.SetFault(Served.BundleOf("texts"), Fault::Cut, 2);
    const auto letter = _manager.LoadAssetAsync<Letter>("data/letter");
    for (const auto& [attempt, delay] : {std::pair(1, 1000ms), std::pair(2, 2000ms)}) {
        while (Attempts < attempt) base::MainThread::RunFrame();
        // The timer of the retry has to exist before the clock moves, or the advance would miss
        // it.
        clock.WaitForTimers(1);
        // Stops 1 ms short of the delay, which is 1 second after the first attempt and 2 seconds
        // after the second.
        clock.Advance(delay - 1ms);
        EXPECT_FALSE(letter.Done());
        clock.Advance(1ms);
    }
    EXPECT_EQ(base::Await(letter.Task())->Text->Bytes, "hello");
    EXPECT_EQ(Attempts, 2);
    EXPECT_EQ(Failures, 0);
}

TEST_F(AddressableManagerTest, DownloadsADamagedCachedBundleAgain) {
    const auto text = [&] {
        const auto letter = _manager.LoadManagedAssetAsync<Letter>("data/letter");
        letter.Handle().Wait();
        return letter.Handle().Result() ? letter.Handle().Result()->Text->Bytes : "";
    };
    EXPECT_EQ(text(), "hello");
    const auto bundle = Assets.Catalog().Locate("texts/a").front()->Dependencies.front();
    const auto file = Assets.Cache().PathOf(*bundle->Options);
    const std::string whole = base::ReadFile(file);
    std::string altered = whole;
    altered.back() ^= 1;
    // Half a file already shows in its size. The altered one has the right size, so only its
    // content gives it away.
    for (const std::string& damaged : {whole.substr(0, whole.size() / 2), altered}) {
        base::WriteFile(file, damaged);
        EXPECT_EQ(text(), "hello");
        EXPECT_EQ(base::ReadFile(file), whole);
    }
    // Replacing a damaged file is part of the same attempt and isn't reported as a failure.
    EXPECT_EQ(Attempts, 0);
}

TEST_F(AddressableManagerTest, DoesNotRetryPermanentErrors) {
    // The first address doesn't exist, and the second one is a text and not a `Letter`. Trying
    // again could help neither.
    for (const char* address : {"unknown", "texts/a"}) {
        Attempts = Failures = 0;
        bool called = false;
        const auto letter = _manager.LoadAssetAsync<Letter>(address, [&](Letter* asset) {
            EXPECT_EQ(asset, nullptr);
            called = true;
        });
        base::Await(letter.Task());
        EXPECT_TRUE(called);
        EXPECT_EQ(std::pair(Attempts, Failures), std::pair(1, 1));
    }
}

TEST_F(AddressableManagerTest, ABlockingLoadMakesThreeAttemptsWithoutRunningOtherJobs) {
    // Without a count, the fault applies to every request.
    Served.Server.SetFault(Served.BundleOf("texts"), Fault::Cut);
    bool ran = false;
    // This job is queued before the load starts. A wait that ran the main thread's queue would
    // execute it.
    base::MainThread::Post([&] { ran = true; });
    const auto letter = _manager.LoadAssetAsync<Letter>("data/letter");
    letter.Wait();
    EXPECT_EQ(letter.Status(), AssetStatus::Failed);
    EXPECT_EQ(std::pair(Attempts, Failures), std::pair(3, 1));
    EXPECT_FALSE(ran);
}

TEST_F(AddressableManagerTest, AReleasedLoadIsNotRetried) {
    base::TestClock clock;
    Served.Server.SetFault(Served.BundleOf("texts"), Fault::Cut, 1);
    const auto letter = _manager.LoadAssetAsync<Letter>("data/letter", [](Letter*) { FAIL(); });
    while (Attempts < 1) base::MainThread::RunFrame();
    letter.Release();
    // Releasing twice is allowed, and the second call has no effect.
    letter.Release();
    EXPECT_FALSE(letter.Valid());
    const size_t requests = Served.Server.Requests().size();
    clock.WaitForTimers(1);
    // Far longer than any delay between attempts, so a retry that was still planned would show up
    // as another request.
    clock.Advance(1h);
    EXPECT_EQ(Served.Server.Requests().size(), requests);
}

TEST_F(AddressableManagerTest, SubscribersMayReleaseALoadAfterAFailedAttempt) {
    Served.Server.SetFault(Served.BundleOf("texts"), Fault::Cut, 1);
    std::string warnings;
    const auto log =
        Log::Listen([&](const Log::Message& message) { warnings += message.Text + "\n"; });
    const auto letter = _manager.LoadAssetAsync<Letter>("data/letter");
    // The release happens inside the notification, before the manager decides about a retry.
    // Afterwards it must neither use the load nor announce another attempt.
    const auto release = _manager.AssetLoadAttemptFailed().Subscribe([&] { letter.Release(); });
    while (letter.Valid()) base::MainThread::RunFrame();
    EXPECT_EQ(warnings.find("retrying"), std::string::npos) << warnings;
}

TEST_F(AddressableManagerTest, KeepsALayoutDocumentWhileItsInstancesExist) {
    // Doesn't keep the document alive, so it shows when the manager lets go of it.
    Ref<const LayoutDocument> document;
    int instances = 0;
    LayoutDocument::Make = [&](const LayoutDocument& made) {
        document = made;
        ++instances;
        return nullptr;
    };
    // A blocking load makes three attempts. These use up all three faults, so the next call
    // succeeds.
    Served.Server.SetFault(Served.BundleOf("layouts"), Fault::Cut, 3);
    _manager.InstantiateLayoutTemplate("layouts/page");  // fails, and isn't cached
    EXPECT_EQ(instances, 0);
    for (int i = 0; i < 2; ++i) _manager.InstantiateLayoutTemplate("layouts/page");
    EXPECT_EQ(instances, 2);
    _manager.ReleaseLayoutTemplateInstance("layouts/page");
    EXPECT_TRUE(document);
    // The second release matches the second instance and frees the document. The third one finds
    // nothing left and has to be harmless.
    _manager.ReleaseLayoutTemplateInstance("layouts/page");
    EXPECT_FALSE(document);
    _manager.ReleaseLayoutTemplateInstance("layouts/page");
    // `Make` is static and its function refers to local variables, so it must not outlive this
    // test.
    LayoutDocument::Make = nullptr;
}

TEST(BundleNameUtils, ReadsNames) {
    const std::string hash = "0123456789abcdef";
    // A hash of 16 hexadecimal digits before ".bundle" is cut to 7. Names with a shorter hash,
    // with a letter beyond f or without the extension stay as they are.
    const std::pair<std::string, std::string> shortened[] = {
        {"heroes_assets_all_" + hash + ".bundle", "heroes_assets_all_0123456.bundle"},
        {"ui_1234567.bundle", "ui_1234567.bundle"},
        {"ui_0123456789abcdeg.bundle", "ui_0123456789abcdeg.bundle"},
        {"ui_" + hash, "ui_" + hash}};
    for (const auto& [name, expected] : shortened) {
        EXPECT_EQ(BundleNameUtils::ShortenBundleHash(name), expected);
    }
    // The group is what precedes the first "_assets_" or "_scenes_". If that is empty or there is
    // no such marker, the bundle is ungrouped.
    const std::pair<const char*, const char*> groups[] = {{"heroes_assets_all_0.bundle", "heroes"},
                                                          {"a_scenes_b_assets_c", "a"},
                                                          {"_assets_x", "(ungrouped)"},
                                                          {"x", "(ungrouped)"}};
    for (const auto& [name, group] : groups) EXPECT_EQ(BundleNameUtils::GroupKey(name), group);
    // A "path" parameter wins, without its leading slash and up to the next "&". Otherwise the
    // name is everything after the last slash, including a query.
    const std::pair<const char*, const char*> files[] = {
        {"https://x/get?path=/android/a.bundle&x=1", "android/a.bundle"},
        {"https://x/get?v=1&path=a", "a"},
        {"https://x/y/a.bundle?v=1", "a.bundle?v=1"},
        {"a", "a"}};
    for (const auto& [url, file] : files) EXPECT_EQ(BundleNameUtils::RequestFileName(url), file);
    AssetLocation bundle;
    // Nothing follows "release_by_badge/", so the badge is empty.
    bundle.InternalId = "https://x/environments/dev/release_by_badge/";
    EXPECT_EQ(BundleNameUtils::TryGetEnvironment(bundle), "dev");
    EXPECT_EQ(BundleNameUtils::TryGetBadge(bundle), "");
}

}  // namespace
}  // namespace engine
