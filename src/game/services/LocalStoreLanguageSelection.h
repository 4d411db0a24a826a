#pragma once

#include <optional>
#include <string>

#include "engine/core/GameServices.h"
#include "game/services/PrefStoreStore.h"
#include "platform/localization/Languages.h"

namespace game {

/// The language that the player has chosen, and the languages that the server offers.
class LocalStoreLanguageSelection : public engine::IGameService {
public:
    static constexpr const char* ServiceName = "LocalStoreLanguageSelection";

    void Initialize(engine::IGameServiceProvider& services) override;
    void Shutdown() override { _availableLanguagesTask = {}; }

    /// Returns nothing before the first choice.
    std::optional<std::string> GetCurrentLanguageCode() const {
        return _store.TryGet<std::string>(Key);
    }
    std::string GetCurrentOrDefaultLanguageCode() const {
        return GetCurrentLanguageCode().value_or("en-US");
    }
    /// Returns nothing if the server no longer offers the language.
    base::Task<std::optional<zek::assets::localization::common::Language>> GetCurrentLanguage();
    void SetCurrentLanguage(const std::string& code) { _store.Set(Key, code); }

    /// Fetches the list from the server and caches it. Returns only English if the server can't be
    /// reached, and asks again the next time.
    base::Task<platform::Localization::Languages> GetAvailableLanguages();
    base::Task<std::vector<std::string>> GetAvailableLanguageCodes();

private:
    static constexpr const char* Key = "chosen-language";

    PrefStoreStore _store{"language-selection"};
    std::string _server;
    base::Task<platform::Localization::Languages> _availableLanguagesTask;
};

}  // namespace game
