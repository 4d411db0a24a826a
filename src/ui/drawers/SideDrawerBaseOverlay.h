#pragma once

#include "ui/foundation/elements/SafeArea.h"
#include "ui/foundation/screens/Screen.h"

namespace ui {

enum class DrawerSide : int32_t { Left, Right };
ENUM_NAMES(DrawerSide, Left, Right)

class SideDrawerBaseOverlayData : public ScreenData {
public:
    /// The name of the body's layout document. The drawer is empty without one.
    UI_PROP(std::string, ContentAddressable)
};

namespace detail {
std::shared_ptr<engine::Sequence> SlideDrawer(ScreenBase& drawer, bool isIn,
                                              ScreenBase::Callback done);
/// Clears the element named `container` and adds an instance of the document to it. Returns the
/// instance, or null if there is no such element or document.
toolkit::Element* FillDrawer(ScreenBase& drawer, const std::string& container,
                             const std::string& document);
}  // namespace detail

/// A simple drawer, styled and animated by its style sheet: it slides in when it gets the class
/// "drawer--animate-in". Its body is a separate layout document.
template <class T, class Option = int>
class SideDrawerBaseOverlay : public ScreenWithEditorConfigSwitch<T, Option> {
public:
    toolkit::Element* Content() { return this->Q(ContentContainerName()); }
    DrawerSide Side() const { return _side; }
    void SetSide(DrawerSide side) {
        _side = side;
        this->EnableClass("drawer-template--right", side == DrawerSide::Right);
    }

    std::shared_ptr<engine::Sequence> ShowSequence(ScreenBase::Callback done,
                                                   ScreenBase::Direction) override {
        KeepOffEdge(*this, _side == DrawerSide::Right);
        return detail::SlideDrawer(*this, true, std::move(done));
    }
    std::shared_ptr<engine::Sequence> HideSequence(ScreenBase::Callback done,
                                                   ScreenBase::Direction) override {
        return detail::SlideDrawer(*this, false, std::move(done));
    }

    void DeclareAttributes(toolkit::Attributes& attributes) const override {
        ScreenWithEditorConfigSwitch<T, Option>::DeclareAttributes(attributes);
        attributes.Add("side", &SideDrawerBaseOverlay::SetSide);
    }

protected:
    void Bind() override {
        this->RegisterPropertyChangeCallback("ContentAddressable", [this](T& data) {
            if (detail::FillDrawer(*this, ContentContainerName(), data.ContentAddressable())) {
                OnSideDrawerContentLoaded();
            }
        });
    }
    virtual const char* ContentContainerName() const { return "drawer-content-container"; }
    /// Called when the drawer's body has loaded. Override it to fill the body.
    virtual void OnSideDrawerContentLoaded() {}

private:
    DrawerSide _side = DrawerSide::Left;
};

}  // namespace ui
