#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/screens/ScreenBase.h"

namespace ui {

namespace detail {
/// Closes the screen when its "close-button" is pressed.
void FollowCloseButton(ScreenBase& screen, base::DisposableCollection& subs);
void CloseScreen(ScreenBase& screen);
int NextScreenInstanceID();
[[noreturn]] void ThrowWrongScreenData(std::string_view typeName);
}  // namespace detail

/// A screen whose data is a `T`, a class derived from `ScreenData`. The name of the screen's class
/// is both its id and the key of its layout document.
template <class T>
class Screen : public VisualElementWithSubscriptionsOf<T, ScreenBase> {
public:
    /// Null before `Init`.
    const std::shared_ptr<T>& Data() const { return _data; }
    ScreenDataPtr GetData() const override { return _data; }
    ScreenDataPtr MakeData() const override {
        if constexpr (std::default_initializable<T>) {
            return std::make_shared<T>();
        } else {
            return nullptr;
        }
    }
    int ScreenInstanceID = 0;

    /// Throws `InvalidOperationError` if the data isn't a `T`.
    void Init(const std::string& id, const ScreenDataPtr& data) override {
        ScreenInstanceID = detail::NextScreenInstanceID();
        if (!data) return;
        auto typed = std::dynamic_pointer_cast<T>(data);
        if (!typed) detail::ThrowWrongScreenData(toolkit::TypeName<T>());
        _data = std::move(typed);
        this->Take(id, *data);
    }

    void OnClose() { detail::CloseScreen(*this); }
    /// Returns true if the screen was reached by going back.
    bool IsUsingHistoricScreenData() const {
        return _data && _data->ScreenDirection == ScreenDirection::Backward;
    }

protected:
    /// Connects the close button. Overrides must call the base.
    void Awake() override { detail::FollowCloseButton(*this, this->Subs); }

private:
    std::shared_ptr<T> _data;
};

/// A screen with an option for the layout editor's preview, either a number or an enumeration.
template <class T, class Option = int>
using ScreenWithEditorConfigSwitch = VisualElementWithEditorConfigSwitch<T, Option, Screen<T>>;

class SequenceScreenData : public ScreenData {
public:
    bool LoopSequence = false;
    bool AutoClose = false;
    bool AutoAdvance = false;
    int AdvanceIntervalInMS = 4000;
    int StartingIndex = 0;
};

/// The base of screens that page through their content.
class SequenceScreen : public Screen<SequenceScreenData> {
public:
    virtual void AdvanceSequence() {}
};

}  // namespace ui
