#include <gmock/gmock.h>

#include <random>

#include "net/link/begin_wire_stream_deserializer.h"
#include "net/link/frame.h"
#include "net/link/test_protocol.h"
#include "net/wire/serializer.h"

namespace Vornholt::Net::Test {
namespace {

using testing::ElementsAre;

/// Gives what it holds in pieces of one size, then waits, or ends.
struct FakeStream : ByteStream {
    Bytes Data;
    size_t PieceSize = SIZE_MAX;
    bool Ends = false;

    std::function<void()> Pending;

    void BeginRead(std::span<uint8_t> buffer, ReadCompletion done) override {
        Pending = [=, this] {
            const size_t size = std::min({PieceSize, buffer.size(), Data.size()});
            std::copy_n(Data.begin(), size, buffer.begin());
            Data.erase(Data.begin(), Data.begin() + static_cast<ptrdiff_t>(size));
            done(size, nullptr);
        };
    }
    void Run() {
        while (Pending && (Ends || !Data.empty())) std::exchange(Pending, nullptr)();
    }
    void BeginWrite(SharedBytes, Completion) override {}
    void Close() override { Pending = nullptr; }

    void Add(const Message& message) {
        const auto encoded = ToServerSerializer.Encode(message);
        Data.insert(Data.end(), encoded->Frame.begin(), encoded->Frame.end());
    }
};

struct Frames : testing::Test {
    ~Frames() override { stream->Close(); }

    /// Reads until the stream waits or fails; with `greedy` each message asks for the next one.
    void Read(bool greedy = true) {
        reader = std::make_shared<BeginWireStreamDeserializer>(
            stream, ToServerSerializer, [=, this](std::shared_ptr<const Message> message, const Failure& problem) {
                failure = TextOf(problem);
                if (!message) return;
                if (const auto* say = dynamic_cast<const ToServer::Say*>(message.get()))
                    messages.push_back(say->Number);
                if (greedy) reader->BeginDeserialize();
            });
        reader->BeginDeserialize();
        stream->Run();
    }

    std::shared_ptr<FakeStream> stream = std::make_shared<FakeStream>();
    std::shared_ptr<BeginWireStreamDeserializer> reader;
    std::vector<int32_t> messages;
    std::string failure;
};

TEST_F(Frames, ComeWholeHoweverTheStreamCutsThem) {
    for (const size_t pieceSize : {size_t{1}, size_t{7}, size_t{1000}, SIZE_MAX}) {
        stream->PieceSize = pieceSize;
        for (const int32_t number : {1, 2, 3}) stream->Add(*Say(number, std::string(number * 700, 'x')));
        messages.clear();
        Read();
        EXPECT_THAT(messages, ElementsAre(1, 2, 3)) << pieceSize;
    }
}

TEST_F(Frames, ComeOnlyWhenAskedFor) {
    stream->Add(*Say(1));
    stream->Add(*Say(2));
    Read(false);
    EXPECT_THAT(messages, ElementsAre(1));
    reader->BeginDeserialize();
    EXPECT_THAT(messages, ElementsAre(1, 2));
}

TEST_F(Frames, HoldTenMebibytesAndNotOneMore) {
    const size_t overhead = 4 + 1 + 4 + 1 + 4;  // frame, message and text each have a length
    for (const bool tooLong : {false, true}) {
        stream->Data.clear();
        stream->Add(*Say(0, std::string(MaxFrameSize - overhead + tooLong, 'x')));
        ASSERT_EQ(stream->Data.size(), MaxFrameSize + tooLong);
        messages.clear();
        Read();
        EXPECT_EQ(messages.size(), tooLong ? 0 : 1);
        EXPECT_EQ(failure, tooLong ? "max buffer size reached!" : "");
    }
}

TEST_F(Frames, FailWithAReason) {
    const std::string badLength = "a frame's length has more than 31 bits";
    const struct {
        Bytes Data;
        std::string Failure;
    } cases[] = {
        {{}, "read result with zero bytes"},
        {{0x05, 0x0A}, "read result with zero bytes"},
        {{0xFF, 0xFF, 0xFF, 0xFF, 0x7F}, badLength},
        {{0x80, 0x80, 0x80, 0x80, 0x80, 0x01}, badLength},
        {{0xFF, 0xFF, 0xFF, 0xFF, 0x07}, "max buffer size reached!"},
    };
    for (const auto& wrong : cases) {
        stream->Data = wrong.Data;
        stream->Ends = true;
        Read();
        EXPECT_EQ(failure, wrong.Failure);
    }
}

TEST_F(Frames, SurviveGarbage) {
    std::mt19937 random(1);
    for (int round = 0; round < 20000; ++round) {
        for (int32_t number : {1, 2, 3}) stream->Add(*Say(number, std::string(random() % 50, 'x')));
        for (unsigned changes = random() % 4; changes > 0; --changes)
            stream->Data[random() % stream->Data.size()] = random();
        stream->PieceSize = 1 + random() % 100;
        stream->Ends = true;
        Read();
        EXPECT_NE(failure, "") << "each stream ends, if not sooner";
        stream->Data.clear();
    }
}

}  // namespace
}  // namespace Vornholt::Net::Test
