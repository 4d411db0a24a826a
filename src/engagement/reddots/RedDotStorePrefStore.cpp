/*
 * Keeps records as JSON in the preferences, one per player and dot, plus an index of their keys.
 * The index is loaded by the constructor, updated in memory by Save and Delete, and written back
 * by Flush, which callers must therefore call after changes. Read serves both kinds and falls back
 * to an empty payload.
 */
#include "engagement/reddots/RedDotStorePrefStore.h"

#include "base/Exception.h"
#include "base/FieldsJson.h"
#include "base/Json.h"
#include "engine/device/Preferences.h"
#include "platform/core/Logger.h"

namespace engagement {

namespace {

// `Prefix` also covers the index and records of other versions, while `Version` covers only
// records that TryParse can split.
constexpr std::string_view Prefix = "zek.reddot.", Version = "zek.reddot.1.";

// The format used in the preferences.

struct Entry {
    std::string id;
    int64_t t = 0;
    FIELDS(Entry, id, t)
};

struct Payload {
    std::vector<Entry> entries;
    FIELDS(Payload, entries)
};

struct IndexPayload {
    std::vector<std::string> keys;
    FIELDS(IndexPayload, keys)
};

template <class T>
void Write(const std::string& key, const T& payload) {
    engine::Preferences::SetString(key, base::WriteJson(base::ToJson(*base::TypeOf<T>, &payload)));
}

}  // namespace

std::string RedDotStoreKeys::Compose(const std::string& playerID, const std::string& record) {
    return std::string(Version) + PlayerSegment(playerID) + "." + record;
}

// TryParse splits at the first period after the version, so an id with a period would be cut short
// and its rest taken for the record.
std::string RedDotStoreKeys::PlayerSegment(const std::string& playerID) {
    return playerID.empty() || playerID.find('.') != std::string::npos ? "anon" : playerID;
}

bool RedDotStoreKeys::IsOurs(std::string_view storeKey) { return storeKey.starts_with(Prefix); }

std::optional<RedDotStoreKeys::Parsed> RedDotStoreKeys::TryParse(std::string_view storeKey) {
    if (!storeKey.starts_with(Version)) return {};
    storeKey.remove_prefix(Version.size());
    const size_t end = storeKey.find('.');
    // "zek.reddot.1.p7.social.friends" gives player "p7" and record "social.friends". A missing
    // period, an empty player or an empty record gives nothing.
    if (end == 0 || end == std::string_view::npos || end + 1 == storeKey.size()) return {};
    return Parsed{std::string(storeKey.substr(0, end)), std::string(storeKey.substr(end + 1))};
}

template <class T>
T RedDotStorePrefStore::Read(const std::string& key) const {
    T payload;
    const std::string text = engine::Preferences::GetString(key);
    if (text.empty()) return payload;
    try {
        base::ReadJson(base::ParseJson(text), payload);
        return payload;
    } catch (const base::FormatError& error) {
        _logger.Logf(platform::LogLevel::Warn, "red dot store: \"{0}\" can't be read: {1}", key,
                     error.what());
        // `payload` may be partly filled when the error is thrown, so a new one is returned.
        return {};
    }
}

RedDotStorePrefStore::RedDotStorePrefStore(platform::Logger& logger) : _logger(logger) {
    for (std::string& key : Read<IndexPayload>(IndexKey).keys) {
        if (!key.empty()) _index.insert(std::move(key));
    }
}

RedDotStorePrefStore::Record RedDotStorePrefStore::Load(const std::string& storeKey) const {
    Record record;
    for (Entry& entry : Read<Payload>(storeKey).entries) {
        if (!entry.id.empty()) record.push_back({std::move(entry.id), entry.t});
    }
    return record;
}

void RedDotStorePrefStore::Save(const std::string& storeKey, const Record& record) {
    // Deleting also takes the record out of the index, so that Keys doesn't list it.
    if (record.empty()) return Delete(storeKey);
    Payload payload;
    for (const auto& [id, time] : record) payload.entries.push_back({id, time});
    Write(storeKey, payload);
    _index.insert(storeKey);
    _isDirty = true;
}

void RedDotStorePrefStore::Delete(const std::string& storeKey) {
    engine::Preferences::DeleteKey(storeKey);
    _index.erase(storeKey);
    _isDirty = true;
}

void RedDotStorePrefStore::Flush() {
    if (!std::exchange(_isDirty, false)) return;
    Write(IndexKey, IndexPayload{{_index.begin(), _index.end()}});
    engine::Preferences::Save();
}

}  // namespace engagement
