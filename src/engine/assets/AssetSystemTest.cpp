#include "engine/assets/AssetSystem.h"

#include <gtest/gtest.h>

#include <csignal>
#include <filesystem>

#include "base/Clock.h"
#include "base/Files.h"
#include "base/MainThread.h"
#include "base/TestFolder.h"
#include "base/Unhandled.h"
#include "engine/Application.h"
#include "engine/Components.h"
#include "engine/assets/AddressableManager.h"
#include "engine/assets/AssetErrors.h"
#include "engine/assets/PackAssets.h"
#include "engine/assets/ReadAsset.h"
#include "engine/core/DataAsset.h"
#include "engine/graphics/PictureTesting.h"
#include "localserver/ContentServer.h"

namespace engine {
namespace {

using localserver::Fault;

// Some content, packed and served.
class Content {
public:
    explicit Content(const std::filesystem::path& folder) { PackAssets(folder, _packed.Path()); }

    AssetSettings Settings() const { return {_packed / "app", Server.Url(""), _packed / "cache"}; }
    std::string BundleNamed(std::string_view group) const {
        for (const auto& file : base::ListFiles(_packed / "server")) {
            const std::string name = file.Path.filename();
            if (name.starts_with(group)) return "/" + name;
        }
        return {};
    }
    size_t CachedBundles() const { return base::ListFiles(_packed / "cache/bundles").size(); }
    std::filesystem::path Packed(const char* name) const { return _packed / name; }

private:
    const base::TestFolder _packed;

public:
    localserver::ContentServer Server{_packed / "server"};
};

// {"a.txt": "text"} as a folder of content.
class Sources {
public:
    Sources() {
        Write("assets.json", R"({"bundles": {"texts": ["texts/"], "data": ["data/"]},
            "shipped": [], "labels": {"All": ["texts/", "data/"]}, "addresses": {}})");
        Write("texts/a.txt", "hello");
        Write("data/b.data.json", R"({"class": "Letter", "Text": "texts/a"})");
    }
    void Write(const char* name, std::string_view text) { base::WriteFile(_folder / name, text); }
    const std::filesystem::path& Path() const { return _folder.Path(); }

private:
    const base::TestFolder _folder;
};

struct Letter final : DataAsset {
    Ref<BytesAsset> Text;
    OBJECT_FIELDS(Letter, DataAsset, Text)
};

// Runs frames until the task is done.
template <class T>
T Await(const base::Task<T>& task) {
    while (!task.IsDone()) base::MainThread::RunFrame();
    return task.Get();
}

void Initialize() { Await(AddressableManager::Instance().EnsureInitializationStarted()); }

TEST(AssetSystem, ShowsASceneThatTheServerDelivers) {
    RegisterComponents();
    Application application(
        {.Width = 320, .Height = 180, .Output = ApplicationSettings::Outputs::Offscreen});
    const Content content("content");
    const AssetSystem system(content.Settings());
    Initialize();

    auto& assets = AssetSystem::Current();
    const auto home = assets.LoadScene("Assets/Scenes/home.norvu");
    Await(home.Task());
    application.Run(10);
    EXPECT_TRUE(LooksLike(application.ReadScreen(), "engine/assets/AssetSystemTest.png"));
    float loudest = 0;
    for (const float sample : application.TakeSound())
        loudest = std::max(loudest, std::abs(sample));
    EXPECT_GT(loudest, 0.02f);

    const Ref<Object> material =
        assets.Load("materials/gold").Result();  // another hold, which stays
    ASSERT_TRUE(material);
    const Ref<Object> mesh = [&] {
        const auto handle = assets.Load("models/trophy");
        const Ref<Object> result = handle.Result();
        handle.Release();
        return result;
    }();
    ASSERT_TRUE(mesh);
    assets.LoadScene("scenes/empty").Wait();
    application.Run(1);
    EXPECT_EQ(home.Result(), nullptr);
    EXPECT_FALSE(mesh);
    EXPECT_TRUE(material);
}

TEST(AssetSystem, ABundleCountsAsCachedOnlyWhole) {
    DataAssetClasses::Add<Letter>();
    World world;
    const struct {
        const char* Name;
        std::function<void(Content&, const std::string& bundle)> Break;
        WebRequestResults Kind;
        const char* Words;
    } cases[] = {
        {"404", [](Content& c, auto& b) { c.Server.SetFault(b, Fault::NotFound); },
         WebRequestResults::ProtocolError, "404"},
        {"broken", [](Content& c, auto& b) { c.Server.SetFault(b, Fault::Cut); },
         WebRequestResults::ConnectionError, "Unable to load asset bundle"},
        {"altered",
         [](Content& c, auto& b) {
             std::string bytes = base::ReadFile(c.Packed("server") / b.substr(1));
             bytes.back() ^= 1;
             c.Server.Put(b, bytes);
         },
         WebRequestResults::DataProcessingError, "checksum"},
        {"too short",
         [](Content& c, auto& b) {
             const std::string bytes = base::ReadFile(c.Packed("server") / b.substr(1));
             c.Server.Put(b, bytes.substr(0, bytes.size() / 2));
         },
         WebRequestResults::DataProcessingError, "checksum"},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.Name);
        const Sources sources;
        Content content(sources.Path());
        AssetSystem system(content.Settings());
        Initialize();
        each.Break(content, content.BundleNamed("texts"));
        const auto letter = system.Load("data/b");
        letter.Wait();
        EXPECT_EQ(content.CachedBundles(), 1);  // the other one
        ASSERT_TRUE(letter.Error());
        EXPECT_NE(base::MessageOf(letter.Error()).find(each.Words), std::string::npos);
        const auto text = system.Load("texts/a");
        text.Wait();
        try {
            std::rethrow_exception(text.Error());
        } catch (const ProviderException& error) {
            try {
                std::rethrow_exception(error.Inner());
            } catch (const RemoteProviderException& inner) {
                EXPECT_EQ(inner.Result.Kind, each.Kind);
                EXPECT_EQ("/" + inner.Location->PrimaryKey, content.BundleNamed("texts"));
            }
        }
    }
}

}  // namespace
}  // namespace engine
