#pragma once

#include <stdlib.h>

#include <filesystem>
#include <string>

namespace base {

/// A folder of a test's own, deleted with all that is in it at the end.
class TestFolder {
public:
    TestFolder() {
        std::string path = std::filesystem::temp_directory_path() / "trov-test-XXXXXX";
        _path = mkdtemp(path.data());
    }
    ~TestFolder() {
        // A worker may still write into it.
        std::error_code error;
        for (int i = 0; i < 100 && std::filesystem::exists(_path, error); ++i) {
            std::filesystem::remove_all(_path, error);
        }
    }
    TestFolder(const TestFolder&) = delete;
    TestFolder& operator=(const TestFolder&) = delete;

    const std::filesystem::path& Path() const { return _path; }
    std::filesystem::path operator/(const std::filesystem::path& name) const {
        return _path / name;
    }

private:
    std::filesystem::path _path;
};

}  // namespace base
