/*
 * Works out which asset keys a fight, the home screen, a summon or the whole game needs, and hands
 * them to the download manager under a matching classification. The helpers turn environments and
 * characters into keys with the data of the current platform client. Without a client, a fight
 * still downloads its general key, while the summon and the full download return null. Home keys
 * gather in pendingHomeKeys: QueueHomeKeys adds to them and starts a background download, and the
 * public DownloadHome requests them in the foreground and empties the set.
 */
#include "game/downloads/FightDownloads.h"

#include <algorithm>
#include <set>

#include "base/CompositeFormat.h"
#include "engine/core/GameServices.h"
#include "engine/device/Log.h"
#include "fight/effects/SceneController.h"
#include "game/client/ZEK.h"
#include "game/downloads/DownloadGameService.h"
#include "game/fight/FightSetupCharacterExtensions.h"
#include "game/flow/SceneAddresses.h"
#include "heroes/roster/CharactersManager.h"
#include "heroes/summoning/SummonUtils.h"
#include "platform/catalogs/EnvironmentsManager.h"
#include "platform/core/Root.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"

namespace game::FightDownloads {
namespace {

using downloads::DownloadPriority;
using trov::services::fighting::common::v1::FightSetup;
using trov::services::fighting::common::v1::FightSetupCharacter;
using Keys = std::vector<std::string>;

// Holds no duplicates and, after QueueHomeKeys returns, no empty key. It lasts across calls until
// the public DownloadHome clears it.
std::set<std::string> pendingHomeKeys;

Handle Download(const char* classification, const Keys& keys,
                DownloadPriority priority = DownloadPriority::Foreground) {
    // Dereferenced without a check, so DownloadGameService must be registered with the locator
    // before any download is requested.
    auto& service = *engine::ServiceLocator::Resolve<DownloadGameService>();
    return service.Manager().Download(classification, priority, keys);
}

Handle DownloadHome(DownloadPriority priority) {
    Keys keys = {"DownloadHome"};
    keys.insert(keys.end(), pendingHomeKeys.begin(), pendingHomeKeys.end());
    return Download("Home", keys, priority);
}

void AddEnvironmentKeys(platform::Root& root, const std::string& id, Keys& keys) {
    const auto arena =
        root.MustGetManagerOfType<platform::EnvironmentsManager>().TryGetEnvironment(id);
    // An unknown environment adds no keys, but the caller's download goes on with the others.
    if (!arena) {
        engine::Log::Error(base::CompositeFormat("Failed to add environment keys for '{0}'", id));
        return;
    }
    const auto& asset = *arena->Asset;
    keys.push_back(SceneAddresses::GetArenaAddress(asset.solo_scene()));
    // The simpler scene is used only if the arena has one and the desired level is LOD3. Otherwise
    // the full scene is taken, and if that has no name, no key is added for it.
    const bool isSimple = !asset.arena_lod().empty() &&
                          fight::SceneController::GetDesiredLod() == render::MxSceneLodId::LOD3;
    const std::string& scene = isSimple ? asset.arena_lod() : asset.arena();
    if (!scene.empty()) keys.push_back(SceneAddresses::GetArenaAddress(scene));
    if (!asset.audio().empty()) keys.push_back("Assets/AudioBanks/" + asset.audio() + ".bytes");
}

void AddCharacterKeys(platform::Root& root, const FightSetupCharacter& character, Keys& keys) {
    using namespace FightSetupCharacterExtensions;
    const std::string figure = GetGameplayObjectTemplate(root, character);
    if (!figure.empty()) {
        keys.push_back("Assets/Lattix/DB/SimData/CharacterObjectTemplates/" + figure +
                       ".object_template");
    }
    const auto shown = GetPresentableFighterData(root, character);
    if (shown && !shown->Portrait.empty()) keys.push_back(shown->Portrait);
}

// Wraps a bare template ID, so that AddCharacterKeys also serves characters that aren't part of a
// fight setup.
FightSetupCharacter CharacterOf(const std::string& templateID) {
    FightSetupCharacter character;
    character.set_template_i_d(templateID);
    return character;
}

}  // namespace

void QueueHomeKeys(const std::vector<std::string>& keys) {
    const size_t before = pendingHomeKeys.size();
    pendingHomeKeys.insert(keys.begin(), keys.end());
    // Erased before the sizes are compared, so an empty key can't trigger a download. With two
    // keys pending, adding "" and a known key gives three, then two again, and nothing starts.
    pendingHomeKeys.erase("");
    if (pendingHomeKeys.size() > before) DownloadHome(DownloadPriority::Background);
}

Handle DownloadFight() { return Download("Fight", {"DownloadFight"}); }

Handle DownloadFight(const FightSetup& setup) {
    Keys keys = {"DownloadFight"};
    // Without a client the specific keys are left out and only the general one is requested.
    if (const auto root = ZEK::CurrentRoot()) {
        AddEnvironmentKeys(*root, setup.environment(), keys);
        for (const auto* const team : {&setup.left(), &setup.right()}) {
            AddCharacterKeys(*root, team->main(), keys);
            AddCharacterKeys(*root, team->bench(), keys);
        }
    }
    return Download("Fight", keys);
}

Handle DownloadHome() {
    const auto job = DownloadHome(DownloadPriority::Foreground);
    // The request already has its own copy of the keys, so the set can start afresh for the next
    // visit.
    pendingHomeKeys.clear();
    return job;
}

Handle DownloadSummonCharacters(const economy::ExchangeResultPtr& transaction) {
    const auto root = ZEK::CurrentRoot();
    if (!root) return nullptr;
    const auto templates = root->MustGetManagerOfType<heroes::CharactersManager>().TemplateMap();
    Keys keys;
    for (const auto& pull : heroes::SummonUtils::ExtractCharacterPulls(*root, transaction)) {
        const std::string& id = pull.CharacterTemplateID();
        if (id.empty()) continue;
        const auto hero = templates.Find(id);
        if (!hero) {
            engine::Log::Warning(base::CompositeFormat(
                "FightDownloads: no character template '{0}' to build download keys for", id));
            continue;
        }
        // A character with an addressable label needs just that one key; the others get their keys
        // one by one.
        Keys own;
        if (hero->addressable_label().empty()) {
            AddCharacterKeys(*root, CharacterOf(id), own);
        } else {
            own.push_back(hero->addressable_label());
        }
        for (std::string& key : own) {
            // Keeps the order of the pulls and drops repeats, so drawing the same character twice
            // requests its keys once.
            if (std::ranges::find(keys, key) == keys.end()) keys.push_back(std::move(key));
        }
    }
    // Callers must expect null here too, when no pull led to a key.
    return keys.empty() ? nullptr : Download("Summon", keys);
}

base::Task<Handle> DownloadAll() {
    const auto root = ZEK::CurrentRoot();
    if (!root) co_return nullptr;
    const auto environments =
        co_await root->MustGetManagerOfType<platform::EnvironmentsManager>().GetEnvironments();
    Keys keys;
    for (const auto& arena : environments.Entities()) AddEnvironmentKeys(*root, arena->ID(), keys);
    const auto templates = root->MustGetManagerOfType<heroes::CharactersManager>().TemplateMap();
    for (const auto& hero : templates.Entities()) {
        // Characters that can't be owned are left out. Keys shared by several entries may repeat,
        // as they aren't filtered here.
        if (hero->ownable()) AddCharacterKeys(*root, CharacterOf(hero->i_d()), keys);
    }
    co_return Download("All", keys);
}

}  // namespace game::FightDownloads
