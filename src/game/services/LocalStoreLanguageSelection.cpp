/*
 * Matches the language code stored on the device with the list of languages from the server. The
 * other queries build on `GetAvailableLanguages`, which keeps its task, so that callers share one
 * request.
 */
#include "game/services/LocalStoreLanguageSelection.h"

#include <algorithm>

#include "game/client/ZEK.h"
#include "game/config/GameConfig.h"
#include "zek/assets/localization/common/localization.pb.h"

namespace game {

void LocalStoreLanguageSelection::Initialize(engine::IGameServiceProvider& services) {
    _server = services.GetConfig().ZEK.ServerUrl();
}

base::Task<platform::Localization::Languages> LocalStoreLanguageSelection::GetAvailableLanguages() {
    // A list with a single language may be the default, because the server didn't respond.
    const bool isKnown = _availableLanguagesTask && (!_availableLanguagesTask.IsDone() ||
                                                     _availableLanguagesTask.Get().size() > 1);
    // A running request is reused, and so is a finished list of two or more languages. A list of
    // one is fetched again on each call.
    if (!isKnown) {
        const auto root = ZEK::CurrentRoot();
        // Without a root, the list is requested from the configured server address.
        _availableLanguagesTask = root ? platform::Localization::TryGetLanguages(root)
                                       : platform::Localization::TryGetLanguages(_server, "");
    }
    return _availableLanguagesTask;
}

base::Task<std::vector<std::string>> LocalStoreLanguageSelection::GetAvailableLanguageCodes() {
    std::vector<std::string> codes;
    for (const auto& language : co_await GetAvailableLanguages()) codes.push_back(language.code());
    co_return codes;
}

base::Task<std::optional<zek::assets::localization::common::Language>>
LocalStoreLanguageSelection::GetCurrentLanguage() {
    // The code is read before the wait, so a choice made meanwhile doesn't affect this result.
    // Before the first choice, the server isn't asked at all.
    const auto code = GetCurrentLanguageCode();
    if (!code) co_return std::nullopt;
    const auto languages = co_await GetAvailableLanguages();
    const auto found =
        std::ranges::find(languages, *code, [](const auto& language) { return language.code(); });
    if (found == languages.end()) co_return std::nullopt;
    co_return *found;
}

}  // namespace game
