/*
 * Shows messages from developers' tools as a confirmation dialog and writes them to the log. One
 * template serves all variants: each variant makes a message type of its own, which is registered
 * with its own name and time span.
 */
#include "game/handlers/TrovDebugHandlers.h"

#include "engine/device/Log.h"
#include "game/handlers/HandlerFamilies.h"
#include "game/operators/Operator.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalConfirmationScreenData.h"

namespace game {
namespace {

/// Registers a handler that shows the message as a screen, at most once per `span`.
template <class Variant>
void Add(Operator& registry, const char* name, std::chrono::milliseconds span) {
    using Message = ui::TrovDebugMessage<Variant>;
    // Keeps only the pointer to the name, so callers must pass a string that lives as long as the
    // handler, such as a literal.
    const auto show = [name](const Message& message) {
        engine::Log::Information("[TrovDebugeHandlers] TrovDebugeMessage Received: " +
                                 std::string(name) + " - " + message.Message);
        auto* const screens = ui::ScreenManager::Instance();
        // Without a screen manager, the message is only logged.
        if (!screens) return;
        const auto data = std::make_shared<ui::ModalConfirmationScreenData>();
        data->Title = "Debug Message";
        data->Description = std::string(name) + "\n" + message.Message + "\n\n";
        if (message.Data) {
            for (const auto& [key, value] : *message.Data) {
                data->Description += key + ": " + value + "\n";
            }
        }
        data->IncludeCancelButton = false;
        data->ConfirmButtonText = ui::StringUtils::ToUpper(std::string(ui::BootStrings::Confirm));
        data->OnConfirmClicked = [] {};
        screens->ShowScreen("ModalConfirmation", data);
    };
    // The first message passes and opens the span. With 500 ms, of messages at 0, 100 and 600 ms,
    // the second is dropped.
    registry.On<Message>(show, {.RateLimit = RateLimit{RateLimit::Kinds::ThrottleFirst, span}});
}

}  // namespace

void TrovDebugHandlers(Operator& registry) {
    using namespace std::chrono_literals;
    Add<Variant1>(registry, "Variant1", 500ms);
    Add<Variant2>(registry, "Variant2", 50ms);
    Add<Variant3>(registry, "Variant3", 500ms);
    Add<Variant4>(registry, "Variant4", 50ms);
}

}  // namespace game
