#pragma once

#include "simulation/core/Rules.h"

namespace simulation {

/// The rules of the game, for fights and for the front end: its components, commands, services and
/// systems.
class TrovRules : public GameRules {
public:
    const ComponentTable& Components() const override;
    const CommandTable& Commands() const override;
    std::vector<std::unique_ptr<System>> CreateSystems(const FrameContext& context) const override;
    void CreateServices(FrameContext& context) const override;
    void InitUser(Frame& f) const override;
    std::unique_ptr<RuntimePlayerBase> CreateRuntimePlayer() const override;
    std::unique_ptr<RuntimeConfigBase> CreateRuntimeConfig() const override;
};

/// All asset classes that content may use.
std::span<const AssetClass> TrovAssetClasses();

}  // namespace simulation
