#pragma once

struct StartOptions;

// What a part of the engine (physics, drawing, sound, ...) does in the course of a frame. Each registers itself, in one
// static object, so that the frame needs to know none of them; `place` orders them within a phase.
struct EnginePart {
  const char* name;
  int place = 0;
  bool (*start)(const StartOptions&) = nullptr;  // false: the game can't run here
  void (*input)() = nullptr;                     // reads what the player did, calls presses
  void (*physics)() = nullptr;                   // one step of Clock::kPhysicsStep, after every `physicsStep`
  void (*beforeDrawing)() = nullptr;             // layout, sound places, particles
  void (*draw)() = nullptr;                      // only in frames that are drawn
  void (*frameEnd)() = nullptr;                  // the last thing in a frame: writes what waits to be written
  void (*sceneGone)() = nullptr;                 // all objects of the old scene are removed
  void (*stop)() = nullptr;                      // in the reverse order

  explicit EnginePart(const char* name, int place) : name(name), place(place) {}
  //   static const bool physicsPart = EnginePart::Add([] {
  //     EnginePart part("physics", 10);
  //     part.physics = ...;
  //     return part;
  //   }());
  static bool Add(const EnginePart& part);
};
