#pragma once

#include "base/Observable.h"
#include "engine/core/Object.h"

namespace engine {
class Node;
}

namespace ui {

/// The interface's view of the home scene's controller: the nodes behind the menus. They are null
/// until the scene has set them.
class IHome {
public:
    using NodeObservable = base::Observable<engine::Ref<engine::Node>>;
    virtual ~IHome() = default;

    virtual NodeObservable BackgroundObservable() const = 0;
    virtual NodeObservable CameraObservable() const = 0;
    virtual NodeObservable CharacterObservable() const = 0;
};

}  // namespace ui
