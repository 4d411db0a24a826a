#pragma once

#include <grpcpp/client_context.h>
#include <grpcpp/support/byte_buffer.h>
#include <grpcpp/support/client_callback.h>

#include "platform/core/net/Channel.h"

namespace platform {

/// Headers or trailers as gRPC received them.
Metadata ToMetadata(const std::multimap<grpc::string_ref, grpc::string_ref>& received);

/// A streaming call on a channel. It keeps itself alive until gRPC is done with it.
class ChannelStream
    : public MessageStream,
      public grpc::ClientBidiReactor<google::protobuf::MessageLite, grpc::ByteBuffer>,
      public std::enable_shared_from_this<ChannelStream> {
public:
    /// The call is cancelled when the last copy of the result is dropped.
    static std::shared_ptr<MessageStream> Start(std::shared_ptr<Channel> channel, Method method,
                                                CallOptions options);

    explicit ChannelStream(const Channel& channel) : _connection(channel.Connection()) {}

    base::Task<> Write(CallInvoker::ConstMessage message) override {
        return Send(std::move(message));
    }
    base::Task<> CompleteWriting() override { return Send(nullptr); }
    base::Task<bool> Read(CallInvoker::MutableMessage message) override;
    void Dispose() override;

private:
    using Completion = base::TaskCompletionSource<bool>;

    base::Task<> Open(std::shared_ptr<Channel> channel, Method method, CallOptions options);
    /// Sends a message, or with none the end of the messages.
    base::Task<> Send(CallInvoker::ConstMessage message);
    void Leave();

    void OnWriteDone(bool ok) override { EndOperation(_writing, ok); }
    void OnWritesDoneDone(bool ok) override { EndOperation(_writing, ok); }
    void OnReadDone(bool ok) override;
    void EndOperation(std::optional<Completion>& operation, bool ok);
    void OnDone(const grpc::Status& status) override;

    const std::shared_ptr<grpc::Channel> _connection;  // outlives the context, which holds it too
    grpc::ClientContext _context;
    base::Task<> _opened;
    base::TaskCompletionSource<> _ended;
    std::shared_ptr<ChannelStream> _self;
    std::shared_ptr<void> _running;
    base::Subscription _onCancelled;
    base::Subscription _onClosing;

    std::mutex _lock;
    CallInvoker::ConstMessage _out;
    grpc::ByteBuffer _in;  ///< gRPC itself would not go on after a message that can't be parsed
    std::optional<Completion> _writing;
    std::optional<Completion> _reading;
    /// No more operations will be started.
    bool _left = false;
};

}  // namespace platform
