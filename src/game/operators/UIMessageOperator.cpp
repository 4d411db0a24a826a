/*
 * Builds the operator for UI messages on first use. The handlers are registered before it
 * subscribes, so a message can't reach it while its handler is still missing.
 */
#include "game/operators/UIMessageOperator.h"

#include "game/operators/ErrorOperator.h"
#include "game/operators/OperatorFamilies.h"

namespace game {

Operator& UIMessageOperator::Instance() {
    // The pointer is never deleted, so the operator survives the destruction of statics at exit.
    static const auto& instance = *new std::shared_ptr<Operator>([] {
        const auto made = std::make_shared<Operator>(
            [](const ui::UIMessagePtr& message, const std::exception_ptr& error) {
                return ErrorOperator::Instance().Process(error, message);
            });
        for (const auto family : OperatorFamilies::OfMessages) family(*made);
        ui::GameUIManager::OnUIMessage()
            .Subscribe([made](const ui::UICommand& command) { made->Enqueue(command); })
            .Keep();
        return made;
    }());
    return *instance;
}

}  // namespace game
