#pragma once

#include <google/protobuf/message_lite.h>
#include <grpcpp/impl/codegen/status_code_enum.h>

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <utility>

namespace localserver {

/// Parses a message from a client. Malformed bytes fail the call.
void ParseInto(google::protobuf::MessageLite& message, const std::string& bytes);

template <class Message>
Message Parse(const std::string& bytes) {
    Message message;
    ParseInto(message, bytes);
    return message;
}

/// An open stream of serialized messages.
class ByteStream {
public:
    std::multimap<std::string, std::string> Headers;
    std::string PlayerId;
    std::function<void(const std::string&)> OnMessage;
    std::function<void()> OnComplete;
    std::function<void()> OnEnd;

    virtual ~ByteStream() = default;
    virtual bool Send(std::string bytes) = 0;
    virtual void Close(grpc::StatusCode code, std::string message) = 0;
};

/// An open stream of messages from the client (`In`) and to the client (`Out`). Any thread may send
/// and close, even after the stream has ended. The handler that receives the stream sets its
/// callbacks. They may keep the stream alive, because they are destroyed when it ends.
template <class In, class Out>
class Stream {
public:
    explicit Stream(std::shared_ptr<ByteStream> bytes) : _bytes(std::move(bytes)) {}

    const std::multimap<std::string, std::string>& Headers() const { return _bytes->Headers; }
    /// The id of the player whose stream this is; empty if nobody is logged in.
    const std::string& PlayerId() const { return _bytes->PlayerId; }

    /// Returns false if the stream has ended.
    bool Send(const Out& message) { return _bytes->Send(message.SerializeAsString()); }

    /// Ends the stream once everything sent before has been written.
    void Close(grpc::StatusCode code = grpc::OK, std::string message = "") {
        _bytes->Close(code, std::move(message));
    }

    template <class F>
    void OnMessage(F f) {
        _bytes->OnMessage = [f](const std::string& bytes) { f(Parse<In>(bytes)); };
    }
    /// `f` is called when the client has sent everything. This is the last chance to send, for
    /// example a single answer to all messages, unless the server ends the stream.
    void OnComplete(std::function<void()> f) { _bytes->OnComplete = std::move(f); }
    void OnEnd(std::function<void()> f) { _bytes->OnEnd = std::move(f); }

private:
    std::shared_ptr<ByteStream> _bytes;
};

}  // namespace localserver
