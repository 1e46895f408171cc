#pragma once

#include "engine/ui/Keyboard.hpp"
#include "engine/ui/Touches.hpp"

#include <optional>
#include <string_view>

// For the application and its window: how devices reach touches(), the keys and the screen.
namespace engine::device {

// Any number between two frames, in the order in which they happened; Stationary needs no event. The phases of one
// finger that would fall into one frame are spread over the coming ones.
void addTouch(const TouchEvent& touch);
void addWheel(const WheelEvent& wheel);
void addKey(Key key, bool down);
void addText(std::string_view text);
// The device lost its fingers: the window has no focus any more.
void cancelTouches();
// Makes what arrived since the last call this frame's input.
void beginFrame();

void setScreen(int width, int height, float dotsPerInch);
// What notches and round corners leave free; none: the whole screen.
void setSafeArea(std::optional<Rect> pixels);
// Called when the game asks for another resolution; without one only the numbers change.
void setResolutionHandler(void (*handler)(int width, int height, bool fullScreen));

}  // namespace engine::device
