/*
 * Keeps all secrets in one JSON object, with Base64 values under names that include the scope. The
 * operations pass a function to `Access`, which loads the entries on a worker thread, runs the
 * function and writes the file if it returns true. `Access` also translates file and format errors
 * into keychain exceptions. Changes hold a lock from reading to writing, so that no process
 * overwrites another's entry.
 */
#include "platform/core/FileKeychain.h"

#include "base/Encoding.h"
#include "base/Files.h"
#include "base/Guid.h"
#include "base/Json.h"
#include "base/WorkerPool.h"

namespace platform {

namespace {

std::string NameOf(const std::string& key, KeychainScope scope) {
    // The key "k" becomes "Device/k" or "Account/k", so the scopes never share an entry.
    return (scope == KeychainScope::Device ? "Device/" : "Account/") + key;
}

std::optional<std::string> Find(const base::Json& entries, const std::string& name) {
    const auto found = entries.find(name);
    if (found == entries.end()) return std::nullopt;
    if (!found->is_string()) throw base::FormatError("not a text");
    return base::FromBase64(found->get_ref<const std::string&>());
}

}  // namespace

base::Task<> FileKeychain::Access(For purpose, std::function<bool(Entries&)> f) {
    co_await base::SwitchToWorker();
    // A missing file counts as an empty object. The text is declared outside the try block because
    // the handler for damage needs it.
    std::string text = "{}";
    try {
        // Lock a separate file, because each write replaces the keychain's file.
        std::optional<base::FileLock> lock;
        // Readers take no lock, so reading alone creates no lock file.
        if (purpose == For::Change) lock.emplace(_file.string() + ".lock");
        if (auto stored = base::ReadFileIfThere(_file)) text = *std::move(stored);
        Entries entries = Load(text);
        if (f(entries)) base::WriteFile(_file, base::WriteJson(entries, 2), 0600);
    } catch (const base::FormatError& error) {
        throw DamagedKeychainException(_file.string() + " is damaged: " + error.what(),
                                       [file = _file, text] { return SetAside(file, text); });
    } catch (const base::NoRoomError& error) {
        throw FullKeychainException(error.what());
    } catch (const base::IoError& error) {
        throw KeychainException(error.what());
    }
}

base::Task<> FileKeychain::SetAside(std::filesystem::path file, std::string text) {
    co_await base::SwitchToWorker();
    const base::FileLock lock(file.string() + ".lock");
    // Another process may already have set the damaged file aside and created a new one.
    if (base::ReadFileIfThere(file) != text) co_return;
    // The unique suffix keeps files that were set aside earlier from being overwritten.
    base::RenameFile(file, file.string() + ".damaged-" + base::NewGuid());
}

base::Json FileKeychain::Load(const std::string& text) {
    base::Json entries = base::ParseJson(text);
    if (!entries.is_object()) throw base::FormatError("not an object");
    return entries;
}

base::Task<std::optional<std::string>> FileKeychain::Read(std::string key, KeychainScope scope) {
    std::optional<std::string> bytes;
    // Capturing by reference is fine, since this coroutine and its parameters live until `Access`
    // has finished.
    co_await Access(For::Reading, [&](const Entries& entries) {
        bytes = Find(entries, NameOf(key, scope));
        return false;
    });
    co_return bytes;
}

base::Task<> FileKeychain::Write(std::string key, std::string bytes, KeychainScope scope) {
    co_await Access(For::Change, [&](Entries& entries) {
        entries[NameOf(key, scope)] = base::ToBase64(bytes);
        return true;
    });
}

base::Task<std::string> FileKeychain::Add(std::string key, std::string bytes, KeychainScope scope) {
    co_await Access(For::Change, [&](Entries& entries) {
        auto known = Find(entries, NameOf(key, scope));
        // An empty value counts as absent and is replaced. Otherwise the stored value takes the
        // place of `bytes`, so the caller gets what the file really holds.
        if (known && !known->empty()) {
            bytes = *std::move(known);
            return false;
        }
        entries[NameOf(key, scope)] = base::ToBase64(bytes);
        return true;
    });
    co_return bytes;
}

base::Task<> FileKeychain::Delete(std::string key, KeychainScope scope) {
    // Erasing an unknown name returns 0, which skips the write.
    co_await Access(For::Change,
                    [&](Entries& entries) { return entries.erase(NameOf(key, scope)) > 0; });
}

}  // namespace platform
