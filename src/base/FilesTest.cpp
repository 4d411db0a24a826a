/*
 * Takes one file through its life in a temporary folder: missing, written, replaced, listed and
 * deleted. A failing write in between checks that no temporary file stays behind.
 */
#include "base/Files.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include "base/Exception.h"
#include "base/TestFolder.h"

namespace fs = std::filesystem;

TEST(Files, ReplaceFilesAtomicallyWithoutLeftovers) {
    const base::TestFolder folder;
    const fs::path file = folder / "new" / "a";
    EXPECT_EQ(base::ReadFileIfThere(file), std::nullopt);
    EXPECT_THROW(base::ReadFile(file), base::IoError);

    base::WriteFile(file, "old, and longer", 0600);
    // Shorter than the first text, so leftovers of it would show, and with a zero byte that must
    // not end the contents.
    base::WriteFile(file, std::string("n\0w", 3), 0600);
    EXPECT_EQ(base::ReadFile(file), std::string("n\0w", 3));
    struct stat status {};
    ASSERT_EQ(stat(file.c_str(), &status), 0);
    EXPECT_EQ(status.st_mode & 0777, 0600u);

    // A folder at the target makes the final rename fail, after the temporary file has been
    // written.
    fs::create_directory(folder / "new" / "taken");
    EXPECT_THROW(base::WriteFile(folder / "new" / "taken", "x"), base::IoError);
    const auto files = base::ListFiles(folder / "new");
    ASSERT_EQ(files.size(), 1u);  // neither a temporary file nor the folder
    EXPECT_EQ(files[0].Path, file);
    EXPECT_EQ(files[0].Size, 3);

    EXPECT_TRUE(base::DeleteFile(file));
    EXPECT_FALSE(base::DeleteFile(file));
}
