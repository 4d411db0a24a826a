#pragma once

#include <grpcpp/client_context.h>
#include <grpcpp/support/byte_buffer.h>
#include <grpcpp/support/client_callback.h>

#include "platform/core/net/Channel.h"

namespace platform {

/// Converts headers or trailers received by gRPC.
Metadata ToMetadata(const std::multimap<grpc::string_ref, grpc::string_ref>& received);

/// A streaming call on a channel. Keeps itself alive until gRPC has finished with it.
class ChannelStream
    : public MessageStream,
      public grpc::ClientBidiReactor<google::protobuf::MessageLite, grpc::ByteBuffer>,
      public std::enable_shared_from_this<ChannelStream> {
public:
    /// Starts the call. It is cancelled when the last copy of the result is dropped.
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
    /// Sends a message, or ends the client's side of the stream if `message` is null.
    base::Task<> Send(CallInvoker::ConstMessage message);
    void Leave();

    void OnWriteDone(bool ok) override { EndOperation(_writing, ok); }
    void OnWritesDoneDone(bool ok) override { EndOperation(_writing, ok); }
    void OnReadDone(bool ok) override;
    void EndOperation(std::optional<Completion>& operation, bool ok);
    void OnDone(const grpc::Status& status) override;

    // Must outlive `_context`, which refers to it.
    const std::shared_ptr<grpc::Channel> _connection;
    grpc::ClientContext _context;
    base::Task<> _opened;
    base::TaskCompletionSource<> _ended;
    std::shared_ptr<ChannelStream> _self;
    std::shared_ptr<void> _running;
    base::Subscription _onCancelled;
    base::Subscription _onClosing;

    std::mutex _lock;
    CallInvoker::ConstMessage _out;
    /// Raw bytes, because gRPC would end the stream after a malformed message.
    grpc::ByteBuffer _in;
    std::optional<Completion> _writing;
    std::optional<Completion> _reading;
    /// True once no more operations may be started.
    bool _left = false;
};

}  // namespace platform
