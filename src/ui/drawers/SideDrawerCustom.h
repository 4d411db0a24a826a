#pragma once

#include "ui/drawers/ScreenWithSideDrawer.h"
#include "ui/foundation/UserInterface.h"

namespace ui {

/// Creates one part of a drawer's body.
class ISideDrawerComponentRenderer {
public:
    virtual ~ISideDrawerComponentRenderer() = default;
    /// Returns null if there is nothing to show.
    virtual toolkit::ElementPtr Render() = 0;
};

/// Instantiates a layout document and passes the first `T` in it to the derived class.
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

/// A drawer whose opener supplies the parts of the body. A part that throws while it is rendered is
/// logged and left out.
class SideDrawerCustom : public ScreenWithSideDrawer<SideDrawerCustomData> {
protected:
    void OnInit() override;
};

}  // namespace ui
