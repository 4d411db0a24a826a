#pragma once

#include "ui/drawers/SideDrawerFrame.h"
#include "ui/foundation/screens/Screen.h"

namespace ui {

/// Base class of side drawers, which are opened as overlays. `T` derives from `SideDrawerBaseData`.
/// Overrides of `OnInit` and `Bind` must call the base class.
template <class T>
class ScreenWithSideDrawer : public Screen<T>, public SideDrawerFrame {
public:
    using ScreenBase::Close;  // rather than the frame's

    ScreenWithSideDrawer() : SideDrawerFrame(static_cast<ScreenBase&>(*this)) {}

    std::shared_ptr<engine::Sequence> ShowSequence(ScreenBase::Callback done,
                                                   ScreenBase::Direction) override {
        return Open(std::move(done));
    }
    std::shared_ptr<engine::Sequence> HideSequence(ScreenBase::Callback done,
                                                   ScreenBase::Direction) override {
        return SideDrawerFrame::Close(std::move(done));
    }

protected:
    void OnInit() override { ApplyData(*this->Data()); }
    void Bind() override { Follow(this->Subs); }
};

/// A drawer whose content is entirely in its layout document.
class SideDrawerBase : public ScreenWithSideDrawer<SideDrawerBaseData> {};

}  // namespace ui
