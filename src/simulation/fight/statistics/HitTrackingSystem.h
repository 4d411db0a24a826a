#pragma once

#include "simulation/core/System.h"
#include "simulation/model/Signals.h"
#include "simulation/model/StatisticsComponents.h"

namespace simulation {

/// Tracks the outcome of each attack. The results of its hits are collected until its ability has
/// ended, which is checked about once a second, or until the match ends.
class HitTrackingSystem : public FilterSystem<StatTrackingManager>,
                          public IOnHitResult,
                          public IOnGameEnd {
public:
    static constexpr FP CLEAR_MOVES_PERIOD = 1;  // seconds

    void Update(Frame& f, EntityRef entity, StatTrackingManager& manager) override;
    void OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown& damage) override;
    void OnGameEnd(Frame& f) override;

private:
    std::vector<uint32_t> _running;  // the abilities still running; a member to reuse its memory
};

class DamageTrackingSystem : public System, public IOnHitResult {
public:
    void OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown& damage) override;
};

}  // namespace simulation
