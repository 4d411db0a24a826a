#pragma once

#include <sys/types.h>

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace base {

/// All of these throw `IoError`, which names the file, for whatever the system refuses: a
/// `NoRoomError` where there is no room.

/// The whole file.
std::string ReadFile(const std::filesystem::path& path);

/// The whole file; none where there is no such file.
std::optional<std::string> ReadFileIfThere(const std::filesystem::path& path);

/// Puts a whole new file in the place of `path`: whoever reads it, even after a crash or a power
/// cut, finds the old bytes or the new ones. Makes missing folders. `mode` as for open(2).
void WriteFile(const std::filesystem::path& path, std::string_view bytes, mode_t mode = 0666);

/// Writes a file whose bytes come one after the other. Nothing stands at `path` before `Finish`;
/// what isn't finished is deleted.
class NewFile {
public:
    explicit NewFile(std::filesystem::path path, mode_t mode = 0666);
    ~NewFile();
    NewFile(const NewFile&) = delete;
    NewFile& operator=(const NewFile&) = delete;

    void Write(std::string_view bytes);
    void Finish();

private:
    const std::filesystem::path _path;
    std::filesystem::path _temporary;
    int _file;
};

/// A file's bytes without a copy in memory. They stay readable after the file was deleted or
/// replaced. Any thread.
class MappedFile {
public:
    explicit MappedFile(const std::filesystem::path& path);
    ~MappedFile();
    MappedFile(const MappedFile&) = delete;
    MappedFile& operator=(const MappedFile&) = delete;

    std::string_view Bytes() const { return _bytes; }

private:
    std::string_view _bytes;
};

/// Keeps out all others that lock the same file, other programs too, until it ends; waits for them
/// first. The file is made where there is none, and stays.
class FileLock {
public:
    explicit FileLock(const std::filesystem::path& path);
    ~FileLock();
    FileLock(const FileLock&) = delete;
    FileLock& operator=(const FileLock&) = delete;

private:
    int _file;
};

/// Moves a file within a file system, over the one that may stand at `to`.
void RenameFile(const std::filesystem::path& from, const std::filesystem::path& to);

/// Deletes the file; false where there was none.
bool DeleteFile(const std::filesystem::path& path);

void CreateFolders(const std::filesystem::path& path);

struct FileEntry {
    std::filesystem::path Path;
    int64_t Size = 0;
    int64_t AccessedNs = 0;  ///< when it was last read, by the file system's count
};

/// The plain files directly in the folder. Those that vanish meanwhile are left out.
std::vector<FileEntry> ListFiles(const std::filesystem::path& folder);

}  // namespace base
