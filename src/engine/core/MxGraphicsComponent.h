#pragma once

#include <algorithm>
#include <vector>

#include "engine/core/Component.h"

namespace engine {

/// A component whose running instances are listed, in the order in which they were enabled: `T` is
/// the class itself, or the one that stands for all classes derived from it. Within its hooks an
/// instance stands in the list. Who walks the list while components may come and go uses indices.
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
