/*
 * Looks up display texts by id in a concurrent map and fills the map from string banks, either
 * handed in by a caller or read from the data packed into the app. Text that doesn't have the form
 * of an id passes through the lookup unchanged. Banks loaded later overwrite equal ids, so the
 * order of loading decides which text is shown.
 */
#include "platform/localization/ClientStringsManager.h"

#include <algorithm>

#include "platform/data/EmbeddedDataManager.h"
#include "zek/assets/client_strings/common/client_strings.pb.h"

namespace platform {

// Digits, underscores and the bytes of non-ASCII letters are accepted, and "ID_" alone also counts
// as an id.
bool ClientStringsManager::IsClientStringID(std::string_view text) {
    // A player may be called "ID_Mike".
    return text.starts_with("ID_") &&
           std::ranges::none_of(text, [](char c) { return c >= 'a' && c <= 'z'; });
}

std::string ClientStringsManager::GetStringForID(const std::string& id) const {
    return TryGetStringForID(id).value_or("MISSING: " + id);
}

std::optional<std::string> ClientStringsManager::TryGetStringForID(const std::string& id) const {
    return IsClientStringID(id) ? _stringsByID.Find(id) : id;
}

void ClientStringsManager::GetLocalizedTextForID(
    const std::string& id, const std::function<void(const std::string&)>& callback) {
    callback(Get().GetStringForID(id));
}

void ClientStringsManager::AddStringsFromBank(const StringForLookupBank& bank) {
    for (const auto& string : bank.strings()) {
        // An entry without a value is skipped, so an earlier string with its id stays. A value
        // with an empty text is stored and counts as found.
        if (string.has_value()) _stringsByID.Set(string.lookup(), string.value().translated());
    }
}

base::Task<> ClientStringsManager::InitializeAndLoadEmbeddedStringBanks(
    std::shared_ptr<IEmbeddedAssetLoader> loader, std::string assetPrefix, std::string language) {
    if (Get()._embeddedStringLoaded) co_return;
    // If the data manager already exists, it keeps its own loader and `loader` is ignored.
    if (!EmbeddedDataManager::IsInitialized()) {
        EmbeddedDataManager::Initialize(loader, [](std::shared_ptr<IEmbeddedAssetLoader> loader) {
            return std::make_shared<EmbeddedDataManager>(std::move(loader));
        });
    }
    auto& data = EmbeddedDataManager::Instance();
    co_await data.SetupForLanguage(std::move(assetPrefix), std::move(language));
    const auto banks = co_await data.LoadAllEmbeddedOfType<StringForLookupBank>();
    // The flag stays unset here, as it does after an exception, so a later call tries again.
    if (!banks) co_return;
    for (const StringForLookupBank& bank : *banks) Get().AddStringsFromBank(bank);
    Get()._embeddedStringLoaded = true;
}

}  // namespace platform
