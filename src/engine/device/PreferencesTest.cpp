/*
 * Checks the preferences by saving to a file in a test folder, opening it again and comparing, and
 * by overwriting the file as another program would. The store is shared by the whole process, so
 * each test clears it at its end, by opening an empty path or deleting all values.
 */
#include "engine/device/Preferences.h"

#include <gtest/gtest.h>

#include <cmath>
#include <thread>

#include "base/Files.h"
#include "base/TestFolder.h"
#include "engine/device/PrefStoreValue.h"

namespace engine {
namespace {

TEST(Preferences, KeepTheirTypesWhenReloaded) {
    const base::TestFolder folder;
    const std::filesystem::path file = folder / "preferences.json";
    Preferences::Open(file);
    Preferences::SetInt("int", -3);
    Preferences::SetFloat("float", 2);  // a whole number stays a float
    Preferences::SetString("text", "\xC3\xA9\n\"");
    Preferences::Save();
    Preferences::SetInt("unsaved", 1);
    // Replaces the values in memory with those of the file, so that the checks below show what was
    // written.
    Preferences::Open(file);

    EXPECT_EQ(Preferences::GetInt("int"), -3);
    EXPECT_EQ(Preferences::GetFloat("float"), 2);
    EXPECT_EQ(Preferences::GetString("text"), "\xC3\xA9\n\"");
    EXPECT_EQ(Preferences::GetInt("float", 7), 7);
    EXPECT_EQ(Preferences::GetString("int", "none"), "none");
    EXPECT_FALSE(Preferences::HasKey("unsaved"));

    // Incomplete JSON, so that opening must end with an empty store rather than an exception.
    base::WriteFile(file, "{\"int\": ");
    Preferences::Open(file);
    EXPECT_FALSE(Preferences::HasKey("int"));
    Preferences::Open({});
}

TEST(Preferences, KeepWhatAnotherProgramHasSavedMeanwhile) {
    const base::TestFolder folder;
    const std::filesystem::path file = folder / "preferences.json";
    Preferences::Open(file);
    for (const char* key : {"changed", "deleted", "untouched"}) Preferences::SetInt(key, 1);
    Preferences::Save();
    // The store still holds 1 for the first three keys, but only the two keys changed below may
    // win over the file.
    base::WriteFile(file, R"({"changed": 2, "deleted": 2, "untouched": 2, "new": 2})");
    Preferences::SetInt("changed", 3);
    Preferences::DeleteKey("deleted");
    Preferences::Save();

    Preferences::Open(file);
    EXPECT_EQ(Preferences::GetInt("changed"), 3);
    EXPECT_FALSE(Preferences::HasKey("deleted"));
    EXPECT_EQ(Preferences::GetInt("untouched"), 2);
    EXPECT_EQ(Preferences::GetInt("new"), 2);

    base::WriteFile(file, R"({"another": 1})");
    Preferences::DeleteAll();
    Preferences::Save();
    EXPECT_EQ(base::ReadFile(file), "{}");
    Preferences::Open({});
}

TEST(Preferences, TakeWritesFromManyThreads) {
    {
        // The threads are joined at the end of this block, before the values are read.
        std::vector<std::jthread> threads;
        for (int t = 0; t < 4; ++t) {
            threads.emplace_back([t] {
                for (int i = 0; i < 200; ++i) Preferences::SetInt(std::to_string(t * 1000 + i), i);
            });
        }
    }
    // The last key of the last thread: 3 * 1000 + 199 = 3199, with the value 199.
    EXPECT_EQ(Preferences::GetInt("3199"), 199);
    Preferences::DeleteAll();
    EXPECT_FALSE(Preferences::HasKey("3199"));
}

TEST(PrefStoreValue, ReadsTheCurrentPreference) {
    const BoolPref byNames("Camera", "IsOff", true), byKey("Camera.IsOff", false);
    // No value is stored yet, so the same key yields two different defaults.
    EXPECT_TRUE(byNames);
    EXPECT_FALSE(byKey);
    byKey.SetValue(true);
    EXPECT_EQ(Preferences::GetInt("Camera.IsOff"), 1);
    EXPECT_TRUE(byKey);
    // Only 1 counts as true, and the default `true` of `byNames` doesn't matter once a value is
    // stored.
    Preferences::SetInt("Camera.IsOff", 2);
    EXPECT_FALSE(byNames);
    const FloatPref speed("Speed", 1.5f);
    const StringPref name("Name", "none");
    speed.SetValue(2 * speed);
    name.SetValue(name.Value() + "such");
    EXPECT_EQ(speed, 3.f);
    EXPECT_EQ(name.Value(), "nonesuch");
    Preferences::DeleteAll();
}

}  // namespace
}  // namespace engine
