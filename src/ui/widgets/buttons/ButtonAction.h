#pragma once

#include <concepts>
#include <functional>
#include <type_traits>

#include "base/Task.h"

namespace ui {

class BaseButtonData;

/// What a button does when it is clicked: any function that takes the button's data or no
/// arguments.
///
/// If the function returns a task, the button rests until that has ended: it ignores further taps,
/// and looks disabled if the task takes long. If the task fails, the player sees the error. For game
/// actions, `GameUIManager::Ask` returns such a task:
///
///     button.SetUp(StandardButtonStyle::Primary, text, [id] {
///         return GameUIManager::Ask(TrovAbandonMissionMessage(id));
///     });
class ButtonAction : public std::function<void(BaseButtonData&)> {
public:
    ButtonAction() = default;
    ButtonAction(std::nullptr_t) {}
    template <class F>
    requires(!std::derived_from<F, ButtonAction>) ButtonAction(F f) {
        if constexpr (requires { f == nullptr; } && !std::is_empty_v<F>) {
            if (f == nullptr) return;
        }
        Take([f = std::move(f)](BaseButtonData& data) mutable -> decltype(auto) {
            if constexpr (std::invocable<F&, BaseButtonData&>) {
                return f(data);
            } else {
                return f();
            }
        });
    }

private:
    using Start = std::function<base::AnyTask(BaseButtonData&)>;

    template <class F>
    void Take(F f) {
        using Result = std::invoke_result_t<F&, BaseButtonData&>;
        if constexpr (std::derived_from<Result, base::AnyTask>) {
            Set([start = Start(std::move(f))](BaseButtonData& data) { Rest(data, start); });
        } else {
            Set(std::move(f));
        }
    }
    void Set(std::function<void(BaseButtonData&)> f) { function::operator=(std::move(f)); }
    static void Rest(BaseButtonData& data, const Start& start);
};

}  // namespace ui
