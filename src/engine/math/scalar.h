#pragma once

#include <cstdint>

namespace Engine {

/// The factor is clamped to 0..1, in both.
float Lerp(float a, float b, float factor);
/// Starts and ends slowly.
float SmoothStep(float a, float b, float factor);

/// In radians, and the same to the bit everywhere. Those of the standard library for `float` differ in their last bits
/// from version to version, and from processor to processor.
float ArcCosine(float cosine);
float ArcTangent(float y, float x);

/// Towards zero, at the ends of the range for what lies outside, 0 for not-a-number: a bare cast is undefined there.
int32_t ToInt(float value);
uint32_t ToUnsigned(float value);
/// To the nearest, halves to the even neighbour.
int32_t RoundToInt(float value);

}  // namespace Engine
