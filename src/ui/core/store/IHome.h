#pragma once

#include "base/Observable.h"
#include "engine/core/Object.h"

namespace engine {
class Node;
}

namespace ui {

/// The controller of the home scene, as the interface knows it: what stands behind the menus. None
/// until the scene has said it.
class IHome {
public:
    using NodeObservable = base::Observable<engine::Ref<engine::Node>>;
    virtual ~IHome() = default;

    virtual NodeObservable BackgroundObservable() const = 0;
    virtual NodeObservable CameraObservable() const = 0;
    virtual NodeObservable CharacterObservable() const = 0;
};

}  // namespace ui
