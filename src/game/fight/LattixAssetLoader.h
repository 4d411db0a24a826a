#pragma once

#include "game/fight/SimulationContent.h"
#include "game/flow/TrovBehaviour.h"
#include "simulation/fight/combat/CombatInfo.h"
#include "ui/core/lattix/LattixAssetLoader.h"

namespace game {

/// Gives screens access to the simulation's assets. Main thread only.
class LattixAssetLoader final : public ui::ILattixAssetLoader {
public:
    explicit LattixAssetLoader(std::shared_ptr<SimulationContent> content)
        : _content(std::move(content)) {}

    std::optional<ui::BasicAttackInfoAsset> FindBasicAttackInfo(std::string_view guid) override;
    std::optional<ui::SpecialAttackAsset> FindSpecialAttack(std::string_view guid) override;

private:
    /// Logs a message and returns null if there is no such asset.
    template <class T>
    const T* Find(std::string_view guid);
    std::vector<std::string> TagsOf(std::span<const simulation::BasicAttackInfo> attacks,
                                    size_t from, size_t count);

    const std::shared_ptr<SimulationContent> _content;
};

/// Installs the `LattixAssetLoader` once the simulation's assets are loaded. The step doesn't wait
/// for that.
class Behavior_InitLattixAssetLoader : public TrovBehaviour {
public:
    Behavior_InitLattixAssetLoader() : TrovBehaviour("Behavior_InitLattixAssetLoader") {}

protected:
    void OnInitialize(GameStateContext& context) override;
    BehaviourStatus OnUpdate(GameStateContext&) override { return BehaviourStatus::Succeeded; }
};

}  // namespace game
