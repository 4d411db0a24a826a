/*
 * Finds out what a stored login error was by throwing it again and matching its type.
 */
#include "ui/core/strings/RefusalNotice.h"

#include "platform/login/LoginErrors.h"

namespace ui {

std::optional<RefusalNotice> FindRefusalNotice(const std::exception_ptr& error) {
    try {
        // Throwing again requires a non-null pointer.
        std::rethrow_exception(error);
    } catch (const platform::LoginException_Maintenance& maintenance) {
        return RefusalNotice{RefusalStrings::MaintenanceTitle, maintenance.LocalizedMessage};
    } catch (const platform::LoginException_MinVersion&) {
        return RefusalNotice{RefusalStrings::VersionTitle, RefusalStrings::VersionDescription};
    } catch (const platform::RenewalException& renewal) {
        // A failed renewal only wraps the real cause, so the search continues there; Reason must
        // not be null either.
        return FindRefusalNotice(renewal.Reason);
    } catch (...) {
        return std::nullopt;
    }
}

}  // namespace ui
