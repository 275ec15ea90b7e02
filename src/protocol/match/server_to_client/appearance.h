#pragma once

#include "engine/math/color.h"
#include "protocol/match/server_to_client/base_message.h"

// Whether a client sees a map object, and how it looks.
namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {

struct MapObjectState : BaseMessage, IInstanceMessage {
    /// To the receiver's team.
    bool Visible = false;

    static void Fields(auto&& f) {
        f(1, Member<&MapObjectState::InstanceId>);
        f(2, Member<&MapObjectState::Visible>);
    }
    std::string ToString() const override;
};

/// The team has lost contact with an object, or has it again.
struct ContactBroken : BaseMessage, IInstanceMessage {
    /// Whether the receiver's team is told about the object, seen or not.
    bool NetworkVisible = false;

    static void Fields(auto&& f) {
        f(1, Member<&ContactBroken::InstanceId>);
        f(2, Member<&ContactBroken::NetworkVisible>);
    }
    std::string ToString() const override;
};

struct PlayUnitAnimation : BaseMessage, IInstanceMessage {
    Text Trigger;
    /// 0 the default animator, 1 the skeleton's.
    int32_t AnimatorType = 0;
    float Speed = 0;
    /// The animator's parameter that takes `Speed`; none when absent or empty.
    Text SpeedParameter;

    PlayUnitAnimation() = default;
    PlayUnitAnimation(int32_t id, int32_t animatorType, Text trigger, float speed, Text speedParameter)
        : IInstanceMessage{id},
          Trigger(std::move(trigger)),
          AnimatorType(animatorType),
          Speed(speed),
          SpeedParameter(std::move(speedParameter)) {}

    static void Fields(auto&& f) {
        f(1, Member<&PlayUnitAnimation::InstanceId>);
        f(2, Member<&PlayUnitAnimation::Trigger>);
        f(3, Member<&PlayUnitAnimation::AnimatorType>);
        f(4, Member<&PlayUnitAnimation::Speed>);
        f(5, Member<&PlayUnitAnimation::SpeedParameter>);
    }
};

struct ChangeUnitModel : BaseMessage, IInstanceMessage {
    Text ModelId;

    ChangeUnitModel() = default;
    ChangeUnitModel(int32_t id, Text modelId) : IInstanceMessage{id}, ModelId(std::move(modelId)) {}

    static void Fields(auto&& f) {
        f(1, Member<&ChangeUnitModel::InstanceId>);
        f(2, Member<&ChangeUnitModel::ModelId>);
    }
};

/// What is absent or empty stays as it is.
struct ChangeUnitMaterial : BaseMessage, IInstanceMessage {
    Text ShaderName;
    std::optional<Engine::Color> Color;
    /// No receiver applies it.
    Text TextureCategory;
    /// The property of the material that takes `CustomColor`.
    Text CustomColorName;
    std::optional<Engine::Color> CustomColor;
    std::optional<float> CustomColorH;
    std::optional<float> CustomColorS;
    std::optional<float> CustomColorV;

    static void Fields(auto&& f) {
        f(1, Member<&ChangeUnitMaterial::InstanceId>);
        f(2, Member<&ChangeUnitMaterial::ShaderName>);
        f(3, Member<&ChangeUnitMaterial::Color>);
        f(4, Member<&ChangeUnitMaterial::TextureCategory>);
        f(5, Member<&ChangeUnitMaterial::CustomColorName>);
        f(6, Member<&ChangeUnitMaterial::CustomColor>);
        f(7, Member<&ChangeUnitMaterial::CustomColorH>);
        f(8, Member<&ChangeUnitMaterial::CustomColorS>);
        f(9, Member<&ChangeUnitMaterial::CustomColorV>);
    }
};

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
