#pragma once

#include "ui/drawers/SideDrawerFrame.h"
#include "ui/foundation/screens/Screen.h"

namespace ui {

/// The base of side drawers. `T` derives from `SideDrawerBaseData`; those who override `OnInit` or
/// `Bind` call it too. They are opened as overlays.
template <class T>
class ScreenWithSideDrawer : public Screen<T>, public SideDrawerFrame {
public:
    ScreenWithSideDrawer() : SideDrawerFrame(static_cast<ScreenBase&>(*this)) {}

    std::shared_ptr<engine::Sequence> ShowSequence(ScreenBase::Callback done,
                                                   ScreenBase::Direction) override {
        return Open(std::move(done));
    }
    std::shared_ptr<engine::Sequence> HideSequence(ScreenBase::Callback done,
                                                   ScreenBase::Direction) override {
        return Close(std::move(done));
    }

protected:
    void OnInit() override { ApplyData(*this->Data()); }
    void Bind() override { Follow(this->Subs); }
};

/// A drawer whose document has all that it shows.
class SideDrawerBase : public ScreenWithSideDrawer<SideDrawerBaseData> {};

}  // namespace ui
