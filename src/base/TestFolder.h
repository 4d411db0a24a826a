#pragma once

#include <stdlib.h>
#include <sys/resource.h>

#include <csignal>
#include <filesystem>
#include <string>

namespace base {

/// A temporary folder for a test. Deleted with its contents on destruction.
class TestFolder {
public:
    TestFolder() {
        std::string path = std::filesystem::temp_directory_path() / "trov-test-XXXXXX";
        _path = mkdtemp(path.data());
    }
    ~TestFolder() {
        // Retry, because a worker thread may still be writing to the folder.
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

/// Simulates a full disk: no file can grow beyond `size` until the destructor runs.
class FullDisk {
public:
    explicit FullDisk(rlim_t size) {
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &_before);
        const rlimit limit{size, _before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &limit);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &_before); }
    FullDisk(const FullDisk&) = delete;
    FullDisk& operator=(const FullDisk&) = delete;

private:
    rlimit _before{};
};

}  // namespace base
