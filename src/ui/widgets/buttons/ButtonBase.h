#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/widgets/buttons/ButtonData.h"

namespace ui {

class AsyncImage;

/// Turns presses into clicks on its data, one for each press. There is no click if the finger
/// leaves the button. Without data, the button does nothing.
class ButtonBase : public VisualElementWithEditorConfigSwitch<BaseButtonData> {
protected:
    void Bind() override;
    void OnDetach() override;
    bool OnDataSourceChanged(BaseButtonData* data) override;

    virtual void ApplyEnabledState(const BaseButtonData& data);
    virtual void ApplyVisibleState(const BaseButtonData& data);
    virtual void OnClick(BaseButtonData& data);
    virtual void OnDisabledClick(BaseButtonData& data);

    /// Returns the part of that name, or else the first element of type `T`.
    template <class T>
    T* Part(const char* name) {
        T* const part = Q<T>(name);
        return part ? part : Q<T>();
    }
    /// Hides the image if the key is empty.
    static void ShowIcon(AsyncImage* image, const std::string& key);

private:
    void Press(const toolkit::PointerDownEvent& down);
    void EndPress(int pointerId);
    bool ProcessClick();
    uint64_t Frame() const;

    int _pointerId = -1;  // of the press; -1 for none
    uint64_t _liftedInFrame = 0;
    toolkit::ItemPtr _rest;  // shows that a task is running
};

/// A button whose data is of type `T`.
template <class T>
class ButtonBaseOf : public ButtonBase {
public:
    T* DataSourceOfType() const { return dynamic_cast<T*>(OwnDataSource().get()); }

    std::shared_ptr<T> GetOrCreateData() {
        auto data = std::dynamic_pointer_cast<T>(OwnDataSource());
        return data ? data : CreateAndConfigureData([](T&) {});
    }
    /// Creates new data, initialized with the attributes of the document.
    template <class F>
    std::shared_ptr<T> CreateAndConfigureData(F configure) {
        const auto data = std::make_shared<T>();
        ApplyAttributeDefaults(*data);
        configure(*data);
        SetDataSource(data);
        return data;
    }

protected:
    virtual void ApplyAttributeDefaults(T& data) const {}

    template <class F>
    void RegisterPropertyChangeCallback(const std::string& property, F callback) {
        RegisterTypedCallback<T>(property, std::move(callback));
    }
};

/// A button whose content is defined by its document.
class Button : public ButtonBaseOf<BaseButtonData> {};

/// A button that only has an `AsyncImage`, "button__icon".
class IconButton : public ButtonBaseOf<IconButtonData> {
protected:
    void Bind() override;
};

}  // namespace ui
