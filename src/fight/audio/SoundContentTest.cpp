#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/Json.h"

namespace fight {
namespace {

// Every sound must belong to a bank, every bank must be loaded by a template or scene, and every
// parameter that the code sets must be used by an event.
TEST(SoundContent, IsFullyUsed) {
    const std::filesystem::path content = "content";
    std::string banks, others;
    std::vector<std::string> wanted, loaded;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(content)) {
        const std::string name = entry.path().filename();
        const std::string address = std::filesystem::relative(entry.path().parent_path(), content) /
                                    name.substr(0, name.find('.'));
        if (name.ends_with(".sound.json") || name.ends_with(".ogg")) wanted.push_back(address);
        if (name.ends_with(".bank.json")) {
            loaded.push_back(address);
            banks += base::ReadFile(entry.path());
        } else if (name.ends_with(".template.json") || name.ends_with(".scene.json")) {
            others += base::ReadFile(entry.path());
        }
    }
    ASSERT_GT(wanted.size(), 50u);
    for (const char* const parameter :
         {"StereoFlip", "Combo", "GlobalComboHitsNumber", "ComboGlobalHitType"}) {
        wanted.emplace_back(parameter);
    }
    const auto has = [](const std::string& text, const std::string& word) {
        return text.find('"' + word + '"') != text.npos;
    };
    for (const std::string& word : wanted) EXPECT_TRUE(has(banks, word)) << word;
    for (const std::string& word : loaded) EXPECT_TRUE(has(others, word)) << word;
}

// Scenes play their music on the bus "Music". Other music must mute that bus and use another one,
// because two pieces at once would clash.
TEST(SoundContent, OnlyOnePieceOfMusicIsHeardAtATime) {
    std::string scenes;
    std::vector<base::Json> banks;
    for (const auto& entry : std::filesystem::recursive_directory_iterator("content")) {
        const std::string name = entry.path().filename();
        if (name.ends_with(".bank.json")) {
            banks.push_back(base::ParseJson(base::ReadFile(entry.path())));
        } else if (name.ends_with(".scene.json") || name == "Stage.template.json") {
            scenes += base::ReadFile(entry.path());
        }
    }
    int pieces = 0;
    for (const base::Json& bank : banks) {
        for (const base::Json& event : bank["Events"]) {
            const std::string path = event["Path"];
            const bool isMusic = event.contains("Clips") &&
                                 event["Clips"].dump().find("/Music_") != std::string::npos;
            if (!isMusic || scenes.find('"' + path + '"') != scenes.npos) continue;
            ++pieces;
            EXPECT_NE(event["Bus"], "Music") << path;
            const std::string muted = event.contains("Buses") ? event["Buses"].dump() : "";
            EXPECT_NE(muted.find(R"({"Bus":"Music","Volume":0})"), muted.npos) << path;
        }
    }
    EXPECT_GT(pieces, 0);
}

}  // namespace
}  // namespace fight
