/*
 * Wraps the message in an exception, without throwing it, and reports it as unhandled.
 */
#include "toolkit/core/Report.h"

#include "base/Exception.h"
#include "base/Unhandled.h"

namespace toolkit {

void Report(std::string message) {
    base::ReportUnhandled(std::make_exception_ptr(base::Exception(std::move(message))),
                          "the user interface");
}

}  // namespace toolkit
