/*
 * Wraps the POSIX file calls so that errors become exceptions carrying the path. New contents go
 * to a temporary file beside the target, are synced and then renamed over it; a NewFile that is
 * dropped earlier removes its temporary file. Descriptors are held by objects, so a throw between
 * opening and the end of a function still closes them. Calls interrupted by a signal are repeated
 * where reading, writing or locking may block.
 */
#include "base/Files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <system_error>

#include "base/Exception.h"

namespace base {

namespace {

namespace fs = std::filesystem;

// Takes the error as an argument because building the message could change errno.
[[noreturn]] void Fail(const char* what, const fs::path& path, int error) {
    const std::string message = std::string("Can't ") + what + " " + path.string() + ": " +
                                std::generic_category().message(error);
    if (error == ENOSPC || error == EDQUOT || error == EFBIG) throw NoRoomError(message);
    throw IoError(message);
}

class Descriptor {
public:
    explicit Descriptor(int fd) : _fd(fd) {}
    ~Descriptor() {
        if (_fd >= 0) close(_fd);
    }
    Descriptor(const Descriptor&) = delete;
    Descriptor& operator=(const Descriptor&) = delete;
    operator int() const { return _fd; }
    // Leaves -1 behind, so the destructor no longer closes the descriptor and the caller owns it.
    int Release() { return std::exchange(_fd, -1); }

private:
    int _fd;
};

}  // namespace

std::optional<std::string> ReadFileIfThere(const fs::path& path) {
    const Descriptor file(open(path.c_str(), O_RDONLY | O_CLOEXEC));
    if (file < 0) {
        // ENOTDIR means that a parent in the path is a file, so nothing can exist below it.
        if (errno == ENOENT || errno == ENOTDIR) return std::nullopt;
        Fail("open", path, errno);
    }
    struct stat status {};
    if (fstat(file, &status) != 0) Fail("read", path, errno);

    std::string bytes;
    size_t size = 0;
    // The size is only a first guess, as the file may grow. For 3 bytes the buffer has 4: one read
    // gets 3, the next asks for 1 and gets 0, which ends the loop without enlarging the buffer.
    bytes.resize(static_cast<size_t>(status.st_size) + 1);  // one spare byte to detect the end
    for (;;) {
        const ssize_t got = read(file, bytes.data() + size, bytes.size() - size);
        if (got < 0 && errno == EINTR) continue;
        if (got < 0) Fail("read", path, errno);
        if (got == 0) break;
        size += static_cast<size_t>(got);
        // A full buffer must grow before the next read; asking for zero bytes would return 0 and
        // look like the end.
        if (size == bytes.size()) bytes.resize(size * 2);
    }
    bytes.resize(size);
    return bytes;
}

std::string ReadFile(const fs::path& path) {
    std::optional<std::string> bytes = ReadFileIfThere(path);
    if (!bytes) Fail("open", path, ENOENT);
    return *std::move(bytes);
}

void WriteFile(const fs::path& path, std::string_view bytes, mode_t mode) {
    NewFile file(path, mode);
    file.Write(bytes);
    file.Finish();
}

// The temporary file is in the target's folder because a rename can't cross file systems. Its name
// is like "a.1234-1.new": the process number separates processes, the shared atomic counter the
// files and threads within one.
NewFile::NewFile(fs::path path, mode_t mode) : _path(std::move(path)), _temporary(_path) {
    static std::atomic<unsigned> count = 0;
    if (_path.has_parent_path()) CreateFolders(_path.parent_path());
    _temporary += "." + std::to_string(getpid()) + "-" + std::to_string(++count) + ".new";
    _file = open(_temporary.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, mode);
    // The destructor doesn't run when a constructor throws, and here there is nothing to close or
    // delete yet.
    if (_file < 0) Fail("create", _temporary, errno);
}

NewFile::~NewFile() {
    // Negative after a successful Finish, when the temporary name no longer exists.
    if (_file < 0) return;
    close(_file);
    unlink(_temporary.c_str());
}

void NewFile::Write(std::string_view bytes) {
    while (!bytes.empty()) {
        const ssize_t written = write(_file, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR) continue;
        if (written < 0) Fail("write", _temporary, errno);
        // write may take only part of the data, so the loop goes on with the rest.
        bytes.remove_prefix(static_cast<size_t>(written));
    }
}

void NewFile::Finish() {
    // Otherwise a power failure could leave an empty file under the new name.
    if (fdatasync(_file) != 0) Fail("write", _temporary, errno);
    // The descriptor is closed after the rename, so that if this throws, the destructor still sees
    // an open file and deletes it.
    RenameFile(_temporary, _path);
    close(std::exchange(_file, -1));
}

MappedFile::MappedFile(const fs::path& path) {
    const Descriptor file(open(path.c_str(), O_RDONLY | O_CLOEXEC));
    struct stat status {};
    if (file < 0 || fstat(file, &status) != 0) Fail("open", path, errno);
    // mmap refuses a length of zero. An empty view then also tells the destructor that nothing is
    // mapped.
    if (status.st_size == 0) return;
    const auto size = static_cast<size_t>(status.st_size);
    // The mapping outlives the descriptor, which closes at the end of the constructor.
    void* const bytes = mmap(nullptr, size, PROT_READ, MAP_PRIVATE, file, 0);
    if (bytes == MAP_FAILED) Fail("read", path, errno);
    _bytes = {static_cast<const char*>(bytes), size};
}

MappedFile::~MappedFile() {
    if (!_bytes.empty()) munmap(const_cast<char*>(_bytes.data()), _bytes.size());
}

FileLock::FileLock(const fs::path& path) {
    if (path.has_parent_path()) CreateFolders(path.parent_path());
    Descriptor file(open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600));
    if (file < 0) Fail("open", path, errno);
    // The lock belongs to this opening of the file, so two FileLocks in one process exclude each
    // other too.
    while (flock(file, LOCK_EX) != 0) {
        if (errno != EINTR) Fail("lock", path, errno);
    }
    _file = file.Release();
}

// Closing the only descriptor releases the lock.
FileLock::~FileLock() { close(_file); }

void RenameFile(const fs::path& from, const fs::path& to) {
    if (rename(from.c_str(), to.c_str()) != 0) Fail("replace", to, errno);
}

bool DeleteFile(const fs::path& path) {
    if (unlink(path.c_str()) == 0) return true;
    if (errno != ENOENT && errno != ENOTDIR) Fail("delete", path, errno);
    return false;
}

void CreateFolders(const fs::path& path) {
    std::error_code error;
    fs::create_directories(path, error);
    if (error) Fail("create the folder", path, error.value());
}

std::vector<FileEntry> ListFiles(const fs::path& folder) {
    std::error_code error;
    fs::directory_iterator files(folder, error);
    std::vector<FileEntry> entries;
    // A failed increment also ends the loop, and its error is reported after it.
    for (; !error && files != fs::directory_iterator(); files.increment(error)) {
        struct stat status {};
        // stat follows links, so a link to a regular file is listed.
        if (stat(files->path().c_str(), &status) != 0 || !S_ISREG(status.st_mode)) continue;
        entries.push_back({files->path(), status.st_size,
                           status.st_atim.tv_sec * 1'000'000'000 + status.st_atim.tv_nsec});
    }
    if (error) Fail("list", folder, error.value());
    return entries;
}

}  // namespace base
