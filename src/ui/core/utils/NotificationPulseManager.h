#pragma once

#include "base/Observable.h"
#include "engine/core/Component.h"

namespace ui {

/// The beat in which all badges pulse. There is one, which outlives all scenes; others take
/// themselves away.
class NotificationPulseManager final : public engine::Component {
public:
    /// None before a scene has brought one.
    static NotificationPulseManager* Instance();

    float pulseInterval = 5;  ///< seconds
    OBJECT_FIELDS(NotificationPulseManager, Component, pulseInterval)

    base::Observable<base::Unit> OnPulse() const { return _pulses; }

    void OnCreate() override;
    void OnDestroy() override;

private:
    const base::Subject<base::Unit> _pulses;
};

}  // namespace ui
