#pragma once

#include <algorithm>
#include <vector>

#include "engine/core/Component.h"

namespace engine {

/// Base class for components that keep a list of their running instances, in the order in which
/// they were enabled. `T` is the component class itself, or a common base class whose derived
/// classes share one list. An instance is in the list while its own `DoOnEnable` and `DoOnDisable`
/// run. Iterate by index if components may be enabled or disabled meanwhile.
template <class T>
class MxGraphicsComponent : public Component {
public:
    static const std::vector<T*>& ActiveComponents() { return Active(); }

    void OnEnable() final {
        Active().push_back(static_cast<T*>(this));
        DoOnEnable();
    }
    void OnDisable() final {
        DoOnDisable();
        std::erase(Active(), static_cast<T*>(this));
    }

protected:
    virtual void DoOnEnable() {}
    virtual void DoOnDisable() {}

    static std::vector<T*>& Active() {
        static std::vector<T*> components;
        return components;
    }
};

}  // namespace engine
