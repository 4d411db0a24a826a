#include <gtest/gtest.h>

#include "base/Files.h"

namespace fight {
namespace {

// A sound in no bank is heard by nobody, nor is one whose bank nobody loads, and a parameter that
// no event follows changes nothing.
TEST(SoundContent, IsAllHeard) {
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

}  // namespace
}  // namespace fight
