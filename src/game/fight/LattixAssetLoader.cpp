/*
 * Gives the menus access to the tags and hit counts of attacks in the simulation's content. A
 * behaviour starts loading this content in the background and installs the loader once it is
 * there. Lookups then go from a GUID to a typed asset and follow its references to the tags, whose
 * names are handed over in lower case.
 */
#include "game/fight/LattixAssetLoader.h"

#include <algorithm>

#include "base/Text.h"
#include "engine/device/Log.h"
#include "simulation/core/Prototypes.h"
#include "simulation/fight/fighters/GameplayTuning.h"
#include "simulation/model/HitComponents.h"
#include "simulation/variables/Tags.h"

namespace game {
namespace {

// Takes the part after the last slash, so A/B/Heavy becomes heavy. Without a slash, rfind returns
// npos, and adding 1 wraps to 0, which keeps the whole path.
std::string NameOf(const simulation::AssetObject& asset) {
    return base::ToLowerAscii(std::string_view(asset.Path).substr(asset.Path.rfind('/') + 1));
}

// The loader is set after the content has arrived, so a failed load installs nothing.
base::Task<> Install() {
    ui::LattixAssetLoader::SetLoader(
        std::make_shared<LattixAssetLoader>(co_await SimulationContent::Load()));
}

}  // namespace

template <class T>
const T* LattixAssetLoader::Find(std::string_view guid) {
    if (const T* asset = _content->Assets.FindByGuid<T>(guid)) return asset;
    engine::Log::Error("Could not find asset matching guid " + std::string(guid) +
                       ". Could not load lattix asset");
    return nullptr;
}

// Collects the tags of up to `count` attacks, each name once and in the order of its first
// appearance. The range is cut at the end of the list: asking for one attack from index 3 gives no
// tags if there are only three.
std::vector<std::string> LattixAssetLoader::TagsOf(
    std::span<const simulation::BasicAttackInfo> attacks, size_t from, size_t count) {
    std::vector<std::string> names;
    for (size_t i = from; i < std::min(from + count, attacks.size()); ++i) {
        for (const auto& reference : attacks[i].Tags) {
            const auto* const tag = _content->Assets.Find(reference);
            if (!tag) continue;
            const std::string name = NameOf(*tag);
            if (std::find(names.begin(), names.end(), name) == names.end()) names.push_back(name);
        }
    }
    return names;
}

// The prototype is searched for its combat info by collecting all its asset references and trying
// each as that type. The first one whose attack info can be found decides.
std::optional<ui::BasicAttackInfoAsset> LattixAssetLoader::FindBasicAttackInfo(
    std::string_view guid) {
    const auto* const character = Find<simulation::EntityPrototype>(guid);
    if (!character) return {};
    std::vector<simulation::AssetGuid> references;
    simulation::AssetDatabase::AddReferences(character->Class(), character, references);
    for (const simulation::AssetGuid id : references) {
        const auto* const combat =
            _content->Assets.Find(simulation::AssetRef<simulation::CombatInfo>(id));
        const auto* const info = combat ? _content->Assets.Find(combat->AttackInfo) : nullptr;
        if (!info) continue;
        // The position in a list tells the role of an attack: light attacks 0 to 2 form the chain,
        // and number 3 is its ender.
        return ui::BasicAttackInfoAsset{
            .LightAttackTags = TagsOf(info->LightAttacks, 0, 3),
            .LightAttackEnderTags = TagsOf(info->LightAttacks, 3, 1),
            .MediumAttackTags = TagsOf(info->MediumAttacks, 0, 1),
            .MediumAttackEnderTags = TagsOf(info->MediumAttacks, 1, 1),
            .HeavyAttackTags = TagsOf(info->HeavyAttacks, 0, 1),
            .AerialAttackTags = TagsOf(info->AerialAttacks, 0, 3),
            .AerialAttackLightEnderTags = TagsOf(info->AerialAttacks, 0, 3),
            .AerialAttackMediumEnderTags = TagsOf(info->AerialAttacks, 3, 1),
            .TagInAttackTags = TagsOf(info->TagInAttacks, 0, 1)};
    }
    return {};
}

// Tags that can't be found are left out, while an unknown attack gives no result at all.
std::optional<ui::SpecialAttackAsset> LattixAssetLoader::FindSpecialAttack(std::string_view guid) {
    const auto* const attack = Find<simulation::SpecialAttack>(guid);
    if (!attack) return {};
    ui::SpecialAttackAsset found{.TotalHits = attack->TotalHits};
    for (const auto& reference : attack->Tags) {
        if (const auto* tag = _content->Assets.Find(reference)) found.Tags.push_back(NameOf(*tag));
    }
    return found;
}

void Behavior_InitLattixAssetLoader::OnInitialize(GameStateContext& context) {
    TrovBehaviour::OnInitialize(context);
    // Keeps a loader that is already installed, which avoids loading the content again.
    if (ui::LattixAssetLoader::Instance()) return;
    // Nobody waits for this task, so its failure is handled here and leaves the game running.
    base::FireAndForget(Install(), [](const std::exception_ptr&) {
        engine::Log::Warning("The fight's assets can't be loaded, so screens don't show them");
    });
}

}  // namespace game
