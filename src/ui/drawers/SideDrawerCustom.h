#pragma once

#include "ui/drawers/ScreenWithSideDrawer.h"
#include "ui/foundation/UserInterface.h"

namespace ui {

/// Makes one part of a drawer's body.
class ISideDrawerComponentRenderer {
public:
    virtual ~ISideDrawerComponentRenderer() = default;
    /// None where there is nothing to show.
    virtual toolkit::ElementPtr Render() = 0;
};

/// An instance of a layout document, whose `T` the derived class fills.
template <class T>
class SideDrawerComponentRenderer : public ISideDrawerComponentRenderer {
public:
    toolkit::ElementPtr Render() final {
        const toolkit::ElementPtr instance =
            UserInterface::Current().Documents().Instantiate(_document);
        T* const element = instance ? instance->Q<T>() : nullptr;
        if (element) InitializeElement(*element);
        return instance;
    }

protected:
    explicit SideDrawerComponentRenderer(std::string document) : _document(std::move(document)) {}
    virtual void InitializeElement(T& element) = 0;

private:
    const std::string _document;
};

struct SideDrawerCustomData : SideDrawerBaseData {
    using Renderer = std::shared_ptr<ISideDrawerComponentRenderer>;
    SideDrawerCustomData() = default;
    explicit SideDrawerCustomData(UIPosition side, std::vector<Renderer> renderers = {})
        : SideDrawerBaseData(side), ComponentRenderers(std::move(renderers)) {}

    SideDrawerCustomData& AddComponentRenderer(Renderer renderer) {
        ComponentRenderers.push_back(std::move(renderer));
        return *this;
    }

    std::vector<Renderer> ComponentRenderers;  ///< from top to bottom
};

/// A drawer that whoever opens it puts together from parts. One that can't be made costs only its
/// own place.
class SideDrawerCustom : public ScreenWithSideDrawer<SideDrawerCustomData> {
protected:
    void OnInit() override;
};

}  // namespace ui
