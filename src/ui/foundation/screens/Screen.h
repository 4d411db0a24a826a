#pragma once

#include "ui/foundation/screens/ScreenBase.h"

namespace ui {

namespace detail {
/// Closes the screen when its "close-button" is pressed.
void FollowCloseButton(ScreenBase& screen, base::DisposableCollection& subs);
void CloseScreen(ScreenBase& screen);
int NextScreenInstanceID();
[[noreturn]] void ThrowWrongScreenData(std::string_view typeName);
}  // namespace detail

/// A screen that is shown with a `T`, a class derived from `ScreenData`. Its class name is its id
/// and the key of its layout document.
template <class T>
class Screen : public ScreenBase {
public:
    /// None before `Init`.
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

    /// Throws `InvalidOperationError` for data of another class.
    void Init(const std::string& id, const ScreenDataPtr& data) override {
        ScreenInstanceID = detail::NextScreenInstanceID();
        if (!data) return;
        auto typed = std::dynamic_pointer_cast<T>(data);
        if (!typed) detail::ThrowWrongScreenData(toolkit::TypeName<T>());
        _data = std::move(typed);
        Take(id, *data);
    }

    /// The element's own source; an inherited one doesn't count.
    T* DataSourceOfType() const { return dynamic_cast<T*>(OwnDataSource().get()); }

    /// The callback takes the data, or nothing. One that takes it runs only while there is some.
    template <class F>
    void RegisterPropertyChangeCallback(const std::string& property, F callback) {
        RegisterTypedCallback<T>(property, std::move(callback));
    }

    void OnClose() { detail::CloseScreen(*this); }
    /// It was shown by going back.
    bool IsUsingHistoricScreenData() const {
        return _data && _data->ScreenDirection == ScreenDirection::Backward;
    }

protected:
    /// Overridden by screens that call it too.
    void Awake() override { detail::FollowCloseButton(*this, Subs); }
    bool OnVisualElementDataSourceChanged(const VisualElementDataPtr& data) override {
        return OnDataSourceChanged(dynamic_cast<T*>(data.get()));
    }
    /// `data` may be none. Returns whether the property callbacks are to run.
    virtual bool OnDataSourceChanged(T* data) { return true; }

private:
    std::shared_ptr<T> _data;
};

/// With an option for the layout editor's preview, as a number or an enumeration.
template <class T, class Option = int>
class ScreenWithEditorConfigSwitch : public Screen<T> {
public:
    Option ConfigureForEditorOption() const {
        return static_cast<Option>(this->CurrentConfigureForEditorOption);
    }
    void SetConfigureForEditorOption(Option option) {
        this->CurrentConfigureForEditorOption = static_cast<int>(option);
    }
    void DeclareAttributes(toolkit::Attributes& attributes) const override {
        Screen<T>::DeclareAttributes(attributes);
        attributes.Add("configure-for-editor-option",
                       &ScreenWithEditorConfigSwitch::SetConfigureForEditorOption);
    }
};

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
