#pragma once
#include <fstream>
#include <map>
#include <sstream>
#include <string>

#include "engine/drawing/camera.h"
#include "engine/drawing/light.h"
#include "engine/drawing/sprite.h"
#include "engine/objects/object.h"

// Builds a place from a list of layers, given in pixels of a screen of 1280 x 720, back to front: how the art lays out
// its places. Everything is a real object of the world.
class Place {
 public:
  static void Build(const std::string& file) {
    Place place;
    Ref<Object> eye = Object::Make("Camera");
    eye->SetPosition(Vec3{0, 0, -15});
    eye->Add<Camera>();
    std::ifstream in(file);
    for (std::string line; std::getline(in, line);) place.read(line);
  }

 private:
  static Color colorOf(const std::string& hex) { return Color::Parse(hex).value_or(Colors::White); }
  static Vec3 at(float x, float y) { return {(x - 640) / 80, (360 - y) / 80, 0}; }

  void read(const std::string& line) {
    std::istringstream words(line);
    std::string command, name;
    words >> command;
    if (command == "sky") sky(words);
    if (command == "begin") nearWorld_ = true;
    if (command == "applylight") isLit_ = false;
    if (command == "end") nearWorld_ = false, over_ = true;
    if (command == "ambient") {
      std::string top, bottom;
      words >> top >> bottom;
      Darkness::Set(colorOf(top), colorOf(bottom));
    }
    if (command != "img" && command != "light") return;
    float x = 0, y = 0;
    words >> name >> x >> y;
    std::map<std::string, std::string> options;
    for (std::string option; words >> option;) {
      const size_t sign = option.find('=');
      options[option.substr(0, sign)] = sign == std::string::npos ? "" : option.substr(sign + 1);
    }
    auto number = [&](const char* key, float usual) { return options.contains(key) ? std::stof(options[key]) : usual; };
    const Color tint = colorOf(options.contains("mul") ? options["mul"] : "#ffffff").WithAlpha(number("a", 1));
    if (command == "light") return light(x, y, number("s", 1), tint, number("pow", 1));
    for (int i = 0; i < static_cast<int>(number("n", 1)); ++i) {
      Ref<Object> o = Object::Make(name);
      o->SetPosition(at(x + static_cast<float>(i) * number("step", 0), y));
      o->SetRotation(-number("turn", 0));
      o->SetScale(Vec3{options.contains("flip") ? -number("s", 1) : number("s", 1), number("s", 1), 1});
      Ref<Sprite> sprite = o->Add<Sprite>();
      sprite->Image = Picture::Load(name);
      sprite->Tint = tint;
      sprite->Sorting = over_ ? SortingLayer::UI : nearWorld_ ? SortingLayer::Default : SortingLayer::Far;
      sprite->Order = ++order_;
      sprite->Look = options.contains("add") ? Paint::Add : nearWorld_ && !isLit_ ? Paint::Glow : Paint::Normal;
    }
  }

  static void sky(std::istream& words) {
    float top = 0, bottom = 0;
    words >> top >> bottom;
    Ref<Object> o = Object::Make("Sky");
    o->SetPosition(at(640, bottom));
    Ref<SkyGradient> sky = o->Add<SkyGradient>();
    sky->Sorting = SortingLayer::Sky;
    for (std::string stop; words >> stop;) {
      const size_t colon = stop.find(':');
      sky->Stops.push_back({std::stof(stop.substr(0, colon)), colorOf(stop.substr(colon + 1))});
    }
  }

  static void light(float x, float y, float size, Color tint, float strength) {
    Ref<Object> o = Object::Make("Lamp");
    o->SetPosition(at(x, y));
    Ref<Light> lamp = o->Add<Light>();
    lamp->Range = 2 * size;
    lamp->Tint = tint;
    lamp->Intensity = strength;
    lamp->Glow = 0;
  }

  bool nearWorld_ = false, isLit_ = true, over_ = false;
  int order_ = 0;
};
