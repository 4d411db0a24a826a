/*
 * Writes build descriptions into a temporary content folder and reads them back through
 * `ParseFromResources`. The results are condensed to a number and short hash, or "none", so that
 * one table covers valid and rejected files.
 */
#include "platform/core/CloudBuildInfo.h"

#include <gtest/gtest.h>

#include "base/Exception.h"
#include "base/Files.h"
#include "base/TestFolder.h"
#include "engine/device/Device.h"

namespace platform {
namespace {

TEST(CloudBuildInfo, IsReadFromTheBuildServersFile) {
    const base::TestFolder folder;
    // The current device is shared state, so it is copied here and restored at the end for other
    // tests.
    const engine::Device before = engine::Device::Current();
    engine::Device::Current().ContentPath = folder.Path();
    // The empty default path also exercises the fallback to the standard file name.
    const auto read = [](const std::string& path = "") {
        const auto info = CloudBuildInfo::ParseFromResources(path).Get();
        return info ? std::to_string(info->BuildNumber) + " " + info->ShortCommitSHA() : "none";
    };
    EXPECT_EQ(read(), "none");

    // Forty times "x" passes because only the length counts; one more character makes 41 and is
    // rejected.
    const std::string commit(40, 'x');
    const std::tuple<int, std::string, std::string> cases[] = {
        {7, commit, "7 xxxxxxx"},
        {0, commit, "none"},
        {7, commit + "x", "none"},
        {7, "1234567890abcdef1234567890abcdef12345678", "none"}};
    for (const auto& [number, sha, expected] : cases) {
        base::WriteFile(folder / "cloud_build_info.json", R"({"other": 1, "build_number": )" +
                                                              std::to_string(number) +
                                                              R"(, "commit_sha": ")" + sha + "\"}");
        EXPECT_EQ(read(), expected);
    }
    // These are cut-off JSON, an array instead of an object, and a number stored as text. Unlike
    // invalid values, they must throw.
    for (const std::string damaged : {"{", "[]", R"({"build_number": "7"})"}) {
        base::WriteFile(folder / "damaged.json", damaged);
        EXPECT_THROW(read("damaged"), base::FormatError) << damaged;
    }
    engine::Device::Current() = before;
}

}  // namespace
}  // namespace platform
