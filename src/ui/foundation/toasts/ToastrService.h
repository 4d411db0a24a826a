#pragma once

#include <chrono>
#include <deque>
#include <map>

#include "engine/core/Component.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace toolkit {
class Label;
class ScrollView;
}  // namespace toolkit

namespace ui {

struct ToastrConfig {
    static constexpr base::Ticks Indefinite{0};  ///< stays until it is closed
    static constexpr base::Ticks Default = std::chrono::seconds(5);

    base::Ticks Duration = Default;
    std::string Text;      ///< the text below the header; if empty, it is taken from the message
    std::string IconPath;  ///< an image key for `LoadToastrIcon`
};

enum class ToastrState { Hidden, Collapsed, Minimal, Full };

/// The panel for text toasts, with a badge that shows their number and opens the panel.
class ToastrContainer : public VisualElementWithSubscriptions {
public:
    std::function<void()> OnCopyClicked, OnClearAllClicked;

    void SetState(ToastrState state);
    bool IsCollapsed() const { return _state == ToastrState::Collapsed; }
    void UpdatedQueuedCount(int queued, int active);

protected:
    void Bind() override;

private:
    toolkit::Element *_countView = nullptr, *_scroller = nullptr, *_actionBar = nullptr,
                     *_clearAll = nullptr;
    toolkit::Label *_countLabel = nullptr, *_queuedLabel = nullptr;
    int _queued = 0;
    ToastrState _state = ToastrState::Hidden;
};

/// Shows plain text messages to developers, such as errors, one at a time. Must be on the same node
/// as a `UIDocument` with a `ToastrContainer`.
class ToastrService final : public engine::Component {
public:
    /// The instance created last, or null.
    static ToastrService* Instance();

    std::string Toast = "ToastrToast";  ///< the layout document of a toast
    OBJECT_FIELDS(ToastrService, Component, Toast)

    /// Returns the toast's id, or -1 if it can't be shown.
    int AddToast(const std::string& message, const ToastrConfig& config = {});

    /// Calls back with the image, or with null if there is none with that key. If `cache` is true,
    /// the image is kept, and later calls return it immediately.
    void LoadToastrIcon(const std::string& path,
                        std::function<void(const toolkit::ImagePtr&)> loaded, bool cache);

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    struct QueuedToast {
        int Id;
        std::string Message;
        ToastrConfig Config;
    };
    void Show(const QueuedToast& toast);
    void Close(int id);
    void ShowNext();
    void ClearAll();
    void Count();

    std::deque<QueuedToast> _queue;
    int _activeId = 0;  // 0 while none is shown
    std::string _activeMessage;
    toolkit::ElementPtr _active;
    std::shared_ptr<ToastrContainer> _container;  // null while disabled
    toolkit::ScrollView* _scroller = nullptr;
    std::map<std::string, toolkit::ImagePtr> _icons;
};

}  // namespace ui
