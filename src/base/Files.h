#pragma once

#include <sys/types.h>

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace base {

/// All of these functions throw `IoError` with the file's name if the system reports an error, or
/// `NoRoomError` if there is no space left.

/// Returns the contents of the file.
std::string ReadFile(const std::filesystem::path& path);

/// Returns the contents of the file, or no value if it doesn't exist.
std::optional<std::string> ReadFileIfThere(const std::filesystem::path& path);

/// Replaces the file atomically: readers find either the old or the new contents, even after a
/// crash or a power failure. Creates missing folders. `mode` has the same meaning as for open(2).
void WriteFile(const std::filesystem::path& path, std::string_view bytes, mode_t mode = 0666);

/// Writes a file piece by piece. The file only appears at its path when `Finish` is called. If it
/// is never called, the data is deleted.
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

/// Gives access to a file's contents without copying them into memory. The contents stay readable
/// after the file has been deleted or replaced. Thread-safe.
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

/// Locks a file exclusively, also against other processes, until the destructor runs. The
/// constructor waits until the lock is available. It creates the file if necessary; the file is
/// never deleted.
class FileLock {
public:
    explicit FileLock(const std::filesystem::path& path);
    ~FileLock();
    FileLock(const FileLock&) = delete;
    FileLock& operator=(const FileLock&) = delete;

private:
    int _file;
};

/// Moves a file within a file system. Replaces `to` if it exists.
void RenameFile(const std::filesystem::path& from, const std::filesystem::path& to);

/// Deletes the file. Returns false if it didn't exist.
bool DeleteFile(const std::filesystem::path& path);

void CreateFolders(const std::filesystem::path& path);

struct FileEntry {
    std::filesystem::path Path;
    int64_t Size = 0;
    int64_t AccessedNs = 0;  ///< time of the last access, in nanoseconds since 1970
};

/// Returns the regular files directly in the folder. Files that disappear meanwhile are omitted.
std::vector<FileEntry> ListFiles(const std::filesystem::path& folder);

}  // namespace base
