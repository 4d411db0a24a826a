#include "engine/assets/ReadAsset.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <map>

#include "base/Exception.h"
#include "base/Files.h"
#include "engine/Application.h"
#include "engine/Components.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/DataAsset.h"
#include "engine/graphics/PictureTesting.h"

namespace engine {
namespace {

// Reads the content's files as they lie there.
class Folder {
public:
    explicit Folder(const std::filesystem::path& root) {
        for (const auto& entry : std::filesystem::recursive_directory_iterator(root)) {
            const std::string path = entry.path().lexically_relative(root);
            if (entry.is_regular_file())
                _files.emplace(path.substr(0, path.find('.')), entry.path());
        }
    }

    Object* Find(std::string_view address) {
        const auto file = _files.find(std::string(address));
        if (file == _files.end()) return nullptr;
        auto& asset = _assets[file->first];
        if (!asset) {
            const std::string name = file->second.string();
            asset = FinishAsset(name, PrepareAsset(name, base::ReadFile(name)),
                                [this](std::string_view other) { return Find(other); });
        }
        return asset.get();
    }

private:
    std::map<std::string, std::filesystem::path> _files;
    std::map<std::string, std::unique_ptr<Object>> _assets;
};

TEST(ReadAsset, ASceneShowsItsLitModelAndSounds) {
    RegisterComponents();
    Folder content("content");
    Application application(
        {.Width = 320, .Height = 180, .Output = ApplicationSettings::Outputs::Offscreen});
    const auto* scene = dynamic_cast<NodeAsset*>(content.Find("scenes/home"));
    ASSERT_TRUE(scene);
    World& world = application.World();
    world.EnterScene(CloneTree(scene->Tree()), "scenes/home");
    application.Run(10);
    EXPECT_TRUE(LooksLike(application.ReadScreen(), "engine/assets/ReadAssetTest.png"));
    float loudest = 0;
    for (const float sample : application.TakeSound())
        loudest = std::max(loudest, std::abs(sample));
    EXPECT_GT(loudest, 0.02f);

    world.EnterScene(std::make_unique<Node>("next"), "");
    EXPECT_EQ(world.Scenes().size(), 1);
    EXPECT_EQ(Camera::Main(), nullptr);
}

struct Rules final : DataAsset {
    float Speed = 0;
    Ref<BytesAsset> Text;
    OBJECT_FIELDS(Rules, DataAsset, Speed, Text)
};

TEST(ReadAsset, TellsKindsByTheirEndings) {
    DataAssetClasses::Add<Rules>();
    BytesAsset text("hello");
    const auto read = [&](const char* name, const char* bytes) {
        return FinishAsset(name, PrepareAsset(name, bytes),
                           [&](std::string_view address) -> Object* {
                               return address == "text" ? &text : nullptr;
                           });
    };
    const auto data = read("a/b.data.json", R"({"class": "Rules", "Speed": 2, "Text": "text"})");
    ASSERT_TRUE(dynamic_cast<Rules*>(data.get()));
    EXPECT_EQ(static_cast<Rules&>(*data).Text->Bytes, "hello");
    EXPECT_EQ(data->Name(), "b");
    EXPECT_TRUE(dynamic_cast<BytesAsset*>(read("list.json", "[1]").get()));

    const std::pair<const char*, const char*> broken[] = {
        {"x.data.json", R"({"class": "Ghost"})"},
        {"x.data.json", "{}"},
        {"x.data.json", R"({"class": "Rules", "Text": "none"})"},
        {"x.png", "?"},
        {"x.sprite.json", R"({"texture": "text"})"},
        {"x.glsl", "void main() {}"}};
    for (const auto& [name, bytes] : broken) {
        EXPECT_THROW(read(name, bytes), base::FormatError) << name << " " << bytes;
    }
}

}  // namespace
}  // namespace engine
