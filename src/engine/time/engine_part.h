#pragma once

struct StartOptions;

// In which order the parts take their turns within a phase. Those of one place don't depend on each other.
enum class PartPlace {
  Outside = -100,  // the device, and written walks: before the input reads what they inject
  BeforePicture = -10,
  Progress = -1,  // tells the storage what to write
  Base = 0,       // drawing, letters, storage
  Web = 5,
  World = 10,  // input, physics
  Presses = 20,
  WayBack = 21,  // what no press has used
  Interface = 50,
  AfterPicture = 60,
  Sound = 80,
  Last = 90,  // shows what all others did
};

// What a part of the engine (physics, drawing, sound, ...) does in the course of a frame. Each registers itself, in one
// static object, so that the frame needs to know none of them; `place` orders them within a phase.
struct EnginePart {
  const char* name;
  PartPlace place = PartPlace::Base;
  bool (*start)(const StartOptions&) = nullptr;  // false: the game can't run here
  void (*input)() = nullptr;                     // reads what the player did, calls presses
  void (*physics)() = nullptr;                   // one step of Clock::kPhysicsStep, after every `physicsStep`
  void (*beforeDrawing)() = nullptr;             // layout, sound places, particles
  void (*draw)() = nullptr;                      // only in frames that are drawn
  void (*frameEnd)() = nullptr;                  // the last thing in a frame: writes what waits to be written
  void (*sceneGone)() = nullptr;                 // all objects of the old scene are removed
  void (*stop)() = nullptr;                      // in the reverse order

  explicit EnginePart(const char* name, PartPlace place) : name(name), place(place) {}
  //   static const bool physicsPart = EnginePart::Add([] {
  //     EnginePart part("physics", PartPlace::World);
  //     part.physics = ...;
  //     return part;
  //   }());
  static bool Add(const EnginePart& part);
};
