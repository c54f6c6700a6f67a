#pragma once

// How the frame moves the clock.
namespace ClockSteps {
void BeginFrame();
void InPhysics(bool on);
void Reset();
}  // namespace ClockSteps
