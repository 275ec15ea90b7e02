#pragma once

#include <array>
#include <limits>

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "game/core/engine_names.h"

namespace Engine {
class Text;
}

// How well the match runs on this device and over its connection.
namespace Vornholt::Game::Client {

/// Sorts the round-trip time into four bands, frame by frame, and tells the game server their shares every ten seconds.
/// It destroys its object when the match is finished.
class ConnectionStateDataCollector final : public Component {
public:
    void OnStart() override { StartRoutine(Report()); }
    void OnFrame() override;

private:
    Engine::Routine Report();

    std::array<int32_t, 4> samples_{};  // below 50, 100 and 200 ms, and the rest
};

namespace Utils {

/// Shows developers the figures of the connection. Every label may be left out.
class ClientInfo final : public Component {
public:
    float UpdateInterval = 1;  // seconds
    Ref<Engine::Text> TickText, PingText, EventQueueSizeText, TrafficIn, TrafficOut;

    void OnFixedStep() override;

    static void Fields(auto&& f) {
        f(Member<&ClientInfo::UpdateInterval>);
        f(Member<&ClientInfo::TickText>);
        f(Member<&ClientInfo::PingText>);
        f(Member<&ClientInfo::EventQueueSizeText>);
        f(Member<&ClientInfo::TrafficIn>);
        f(Member<&ClientInfo::TrafficOut>);
    }

private:
    double nextUpdateTime_ = 0;
    int64_t lastBytesReceived_ = 0, lastBytesSent_ = 0;
};

}  // namespace Utils

/// Measures the frame rate in intervals, on the object "FPS".
class FrameRateMeter final : public Component {
public:
    float UpdateInterval = 0.5f;  // seconds
    Ref<Engine::Text> Label;
    bool MeasuresMatch = false;

    /// None when the scene has none.
    static FrameRateMeter* Find();
    /// To the log and to the lobby; ends the measuring of the match.
    void SendFPSStatistics();

    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Member<&FrameRateMeter::UpdateInterval>);
        f(Member<&FrameRateMeter::Label>);
    }

private:
    struct Count {
        float Seconds = 0;
        int32_t Frames = 0;

        float Rate() const { return Seconds > 0 ? static_cast<float>(Frames) / Seconds : 0; }
    };

    Count interval_, match_;
    float lowestRate_ = std::numeric_limits<float>::infinity(), highestRate_ = 0;
    std::array<float, 3> secondsBelow_{};  // 10, 20 and 30 frames per second: the lowest that fits
};

}  // namespace Vornholt::Game::Client
