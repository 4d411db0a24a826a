#pragma once

#include "base/Observable.h"
#include "engine/core/Component.h"

namespace ui {

/// The common timer by which all notification badges pulse. There is one instance, which outlives
/// all scenes; others destroy themselves.
class NotificationPulseManager final : public engine::Component {
public:
    /// Null until a scene has created the instance.
    static NotificationPulseManager* Instance();

    float pulseInterval = 5;  ///< in seconds
    OBJECT_FIELDS(NotificationPulseManager, Component, pulseInterval)

    base::Observable<base::Unit> OnPulse() const { return _pulses; }

    void OnCreate() override;
    void OnDestroy() override;

private:
    const base::Subject<base::Unit> _pulses;
};

}  // namespace ui
