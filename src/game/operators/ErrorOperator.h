#pragma once

#include <concepts>
#include <functional>
#include <vector>

#include "base/Exception.h"
#include "base/Task.h"
#include "ui/core/strings/Text.h"
#include "ui/foundation/screens/IUIMessage.h"
#include "ui/modals/ModalUtils.h"

namespace game {

/// Passes each error to the handler of its class or else of the nearest base class. Handlers inform
/// the player. Errors without a handler are logged. The handlers are registered by
/// `OperatorFamilies`.
class ErrorOperator {
public:
    /// Returns the instance, which is created on first use.
    static ErrorOperator& Instance();

    /// Registers a handler. It takes the error and optionally the message that failed with it,
    /// which may be null. It runs on the main thread and returns nothing or a task. Both arguments
    /// stay alive until that task has ended.
    template <std::derived_from<std::exception> E, class F>
    void On(F handler) {
        Register(DistanceFromRoot<E>(), [handler = std::move(handler)](
                                            const std::exception& error,
                                            const ui::UIMessagePtr& message, base::Task<>& task) {
            const E* const typed = dynamic_cast<const E*>(&error);
            if (typed) task = Call(handler, *typed, message);
            return typed != nullptr;
        });
    }

    /// Registers a handler that shows a message to the player. `text` is a `ui::Text`, or a
    /// function that selects it based on the error.
    template <std::derived_from<std::exception> E, class F>
    void Inform(ui::Text title, F text) {
        On<E>([title, text = std::move(text)](const E& error) {
            if constexpr (std::invocable<const F&, const E&>) {
                ui::ModalUtils::Inform(title, text(error));
            } else {
                ui::ModalUtils::Inform(title, text);
            }
        });
    }

    /// Handles an error. Never fails. Can be called from any thread.
    base::Task<> Process(std::exception_ptr error, ui::UIMessagePtr message = {});

private:
    /// Starts the task, or returns false if the error is of another class.
    using Handler =
        std::function<bool(const std::exception&, const ui::UIMessagePtr&, base::Task<>&)>;

    template <class F, class E>
    static base::Task<> Call(const F& handler, const E& error, const ui::UIMessagePtr& message) {
        const auto call = [&] {
            if constexpr (std::invocable<const F&, const E&, const ui::UIMessagePtr&>) {
                return handler(error, message);
            } else {
                return handler(error);
            }
        };
        if constexpr (std::is_void_v<decltype(call())>) {
            call();
            return base::Task<>::FromResult();
        } else {
            return call();
        }
    }

    template <class E>
    static constexpr int DistanceFromRoot() {
        if constexpr (std::same_as<E, std::exception>) {
            return 0;
        } else if constexpr (requires { typename E::Base; }) {
            return 1 + DistanceFromRoot<typename E::Base>();
        } else {
            return 1;
        }
    }

    void Register(int distanceFromRoot, Handler handler);
    base::Task<> Start(const std::exception_ptr& error, const ui::UIMessagePtr& message) const;

    struct Entry {
        int DistanceFromRoot;
        Handler Handle;
    };
    std::vector<Entry> _handlers;  // most derived classes first
};

}  // namespace game
