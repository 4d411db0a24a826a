#pragma once

#include "base/Subscription.h"

namespace toolkit {

class Element;

/// Behaviour that is added to an element and taken off again, such as a drag. It belongs to its owner
/// and must leave the element before it is destroyed; its destructor does that.
class Manipulator {
public:
    Manipulator() = default;
    Manipulator(const Manipulator&) = delete;
    Manipulator& operator=(const Manipulator&) = delete;
    /// Derived classes whose `UnregisterCallbacksFromTarget` does something call `SetTarget(nullptr)`
    /// in their own destructor.
    virtual ~Manipulator() = default;

    Element* Target() const { return _target; }
    void SetTarget(Element* target) {
        if (target == _target) return;
        if (_target) UnregisterCallbacksFromTarget();
        _target = target;
        if (_target) RegisterCallbacksOnTarget();
    }

protected:
    virtual void RegisterCallbacksOnTarget() = 0;
    virtual void UnregisterCallbacksFromTarget() = 0;

private:
    Element* _target = nullptr;
};

}  // namespace toolkit
