/*
 * Builds the messages and contents of the exceptions for failed calls, and lays out connection
 * errors as readable text. The constructors turn status codes, server messages and nested errors
 * into the text that `what()` returns. `ConvertRpcExceptionToError` splits an `RpcException`'s
 * detail into sentences, wraps each one and puts the status code's name above them.
 */
#include "platform/core/Errors.h"

#include <cstring>

#include "base/Text.h"
#include "base/Unhandled.h"
#include "zek/assets/proto2any/common/any.pb.h"
#include "zek/services/errors/common/v1/errors.pb.h"
#include "zek/services/framework/common/richerror.pb.h"

namespace platform {

std::string NameOf(grpc::StatusCode code) {
    // The order must follow gRPC's numeric codes, because the code is used as the index.
    static constexpr const char* names[] = {
        "OK",       "Cancelled",      "Unknown",          "InvalidArgument",   "DeadlineExceeded",
        "NotFound", "AlreadyExists",  "PermissionDenied", "ResourceExhausted", "FailedPrecondition",
        "Aborted",  "OutOfRange",     "Unimplemented",    "Internal",          "Unavailable",
        "DataLoss", "Unauthenticated"};
    // A negative code becomes a huge index here, so it fails the range check and is shown as a
    // number.
    const auto index = static_cast<size_t>(code);
    return index < std::size(names) ? names[index] : std::to_string(static_cast<int>(code));
}

RpcException::RpcException(grpc::StatusCode code, const std::string& detail, Metadata trailers)
    : Exception("The call failed with " + NameOf(code) + ": " + detail),
      _code(code),
      _detail(detail),
      _trailers(std::move(trailers)) {}

GenericErrorException::GenericErrorException(const Status& status, const Any& details)
    : Exception(status.message()),
      _status(std::make_shared<const Status>(status)),
      _details(std::make_shared<const Any>(details)) {}

static std::string JoinMessages(const std::vector<std::exception_ptr>& errors) {
    std::vector<std::string> messages;
    for (const std::exception_ptr& error : errors) messages.push_back(base::MessageOf(error));
    return "multiple errors: [" + base::Join(messages, ", ") + "]";
}

MultiErrorException::MultiErrorException(std::vector<std::exception_ptr> errors)
    : CustomException(JoinMessages(errors)), _errors(std::move(errors)) {}

LocalizedErrorException::LocalizedErrorException(const std::string& localizedMessage)
    : CustomException(localizedMessage), LocalizedMessage(localizedMessage) {}

LocalizedErrorException::LocalizedErrorException(
    const zek::services::errors::common::v1::LocalizedErrorDetails& details)
    : LocalizedErrorException(details.localized_message()) {
    // A title that is present but empty stays distinct from a missing one.
    if (details.has_localized_title()) LocalizedTitle = details.localized_title();
    CtaLink = details.cta_link();
    CtaLocalizedText = details.cta_localized_text();
    Expected = details.is_expected();
}

namespace ErrorFormatting {

namespace {

/// Breaks lines after at most `length` characters, at whitespace only: longer words stay whole.
std::string Wrap(std::string_view text, size_t length) {
    const auto endsAt = [text](size_t at) {
        return at == text.size() || std::strchr(" \t\n\r\f\v", text[at]);
    };
    std::string lines;
    for (size_t at = 0; at < text.size();) {
        // Takes the longest piece that fits before the next newline, then shrinks it until it ends
        // at whitespace or at the end of the text. For "one two three" and length 7, the piece is
        // "one two", and the next starts at index 8.
        size_t size = std::min(length, std::min(text.find('\n', at), text.size()) - at);
        while (size > 0 && !endsAt(at + size)) --size;
        if (size == 0) {
            // No break fits, so one character is copied and the search resumes behind it. With
            // length 4, "unbreakable" is copied up to "unbreak", then "able" fits and ends the
            // line. This branch also copies a newline that stands at the start of a piece.
            lines += text[at++];
        } else {
            lines.append(text.substr(at, size)).append("\n");
            // The extra one skips the whitespace that the line break replaces.
            at += size + 1;
        }
    }
    return lines;
}

}  // namespace

std::string ConvertRpcExceptionToError(const std::string& prefix, const RpcException& error,
                                       int targetLineLength) {
    std::vector<std::string> sentences;
    std::string_view rest = error.Detail();
    while (true) {
        const size_t end = rest.find(". ");
        // The length is raised to at least 1, because a negative one would turn into a huge
        // unsigned number.
        sentences.push_back(Wrap(rest.substr(0, end), std::max(targetLineLength, 1)));
        if (end == rest.npos) break;
        // Drops the period and the space: "No route. Try again" becomes "No route" and "Try
        // again".
        rest.remove_prefix(end + 2);
    }
    return base::CompositeFormat(
        "Unable to connect to server. \"{0}\"\nStatusCode: {1}\nDetails: {2}", prefix,
        NameOf(error.Code()), base::Join(sentences, "\t"));
}

}  // namespace ErrorFormatting

}  // namespace platform
