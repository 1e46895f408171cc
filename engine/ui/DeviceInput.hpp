#pragma once

#include "engine/ui/Keyboard.hpp"
#include "engine/ui/Touches.hpp"

#include <optional>
#include <string_view>

// For the application and its window: passes on what devices send to touches() and the keys, and sets the screen.
namespace engine::device {

// Any number of touches may arrive between two frames, in the order in which they happened; Stationary is added
// automatically. If events of one finger cannot share a frame, the later ones follow in the next frames.
void addTouch(const TouchEvent& touch);
void addWheel(const WheelEvent& wheel);
void addKey(Key key, bool down);
void addText(std::string_view text);
// Cancels all touches, because the window has lost the focus and the device reports them no longer.
void cancelTouches();
// Makes everything that has arrived since the last call the input of this frame.
void beginFrame();

void setScreen(int width, int height, float dotsPerInch);
// The area that notches and round corners leave free. Without a value it is the whole screen.
void setSafeArea(std::optional<Rect> pixels);
// Called when the game asks for another resolution. Without a handler, only the size that Screen reports changes.
void setResolutionHandler(void (*handler)(int width, int height, bool fullScreen));

}  // namespace engine::device
