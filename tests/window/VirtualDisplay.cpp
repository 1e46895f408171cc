/*
 * Starts an Xvfb server as a child process, connects to it through Xlib and plays the user's part
 * with requests and XTest events. The constructor puts the server's name into the environment, so
 * a game started later in this process or in a child opens its window there. findWindow must have
 * succeeded before the calls that deal with the window, since they use the one it stored. Input
 * and changes to the window end with a round trip to the server, which says nothing about whether
 * the game has read its events yet.
 */
#include "tests/window/VirtualDisplay.hpp"

#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>
#include <csignal>
#include <cstdlib>
#include <stdexcept>
#include <string>

// Last, for their macros.
#include <X11/Xlib.h>
#include <X11/Xutil.h>
#include <X11/extensions/XTest.h>

// Kept out of the header, so that those who include it do not get the macros of Xlib.
struct VirtualDisplay::Server {
  pid_t process = 0;
  Display* display = nullptr;
  Window window = 0;

  XWindowAttributes attributes(Window of) const {
    XWindowAttributes found{};
    XGetWindowAttributes(display, of, &found);
    return found;
  }
  // A round trip: it returns once the server has handled all earlier requests. False keeps queued
  // events.
  void wait() const { XSync(display, False); }
};

VirtualDisplay::VirtualDisplay(int width, int height) : server(std::make_unique<Server>()) {
  int ends[2];  // the server writes the number that it has found free, when it is ready
  if (pipe(ends) != 0) throw std::runtime_error("no pipe for Xvfb");
  const std::string told = std::to_string(ends[1]);
  const std::string screen = std::to_string(width) + "x" + std::to_string(height) + "x24";
  server->process = fork();
  if (server->process == 0) {
    // Survives the exec, so the server does not outlive a test run that crashes.
    prctl(PR_SET_PDEATHSIG, SIGTERM);
    execlp("Xvfb", "Xvfb", "-displayfd", told.c_str(), "-screen", "0", screen.c_str(), "-nolisten", "tcp", nullptr);
    // Reached only if the exec fails. It leaves without running the exit handlers copied from the
    // parent.
    std::_Exit(1);
  }
  // While this copy of the writing end is open, the read below would never see the end of the
  // pipe, and would hang if Xvfb died early.
  close(ends[1]);
  std::string name = ":";
  for (char digit; read(ends[0], &digit, 1) == 1 && digit != '\n';) name += digit;
  close(ends[0]);
  XInitThreads();  // must come before any other call, also for the game's window
  // A bare colon means that the pipe ended before any number came.
  server->display = name == ":" ? nullptr : XOpenDisplay(name.c_str());
  if (!server->display) throw std::runtime_error("Xvfb did not start");
  setenv("DISPLAY", name.c_str(), 1);
  setenv("SDL_VIDEODRIVER", "x11", 1);
}

VirtualDisplay::~VirtualDisplay() {
  // Before the server is stopped, as Xlib ends the whole process when it finds its connection
  // broken.
  XCloseDisplay(server->display);
  kill(server->process, SIGTERM);
  waitpid(server->process, nullptr, 0);
}

bool VirtualDisplay::findWindow() {
  Window root, parent, *children = nullptr;
  unsigned count = 0;
  // While the server is grabbed, no listed window can vanish before its attributes are asked for.
  // That would be an X error, which by default ends the process.
  XGrabServer(server->display);  // a program that starts makes and destroys windows of its own
  XQueryTree(server->display, DefaultRootWindow(server->display), &root, &parent, &children, &count);
  server->window = 0;
  // The list runs from the bottom of the stack to the top, so the last visible window found is the
  // topmost.
  for (unsigned i = 0; i < count; ++i)
    if (server->attributes(children[i]).map_state == IsViewable) server->window = children[i];
  XFree(children);
  XUngrabServer(server->display);
  server->wait();
  return server->window != 0;
}

std::string VirtualDisplay::windowTitle() const {
  char* name = nullptr;
  XFetchName(server->display, server->window, &name);
  const std::string title = name ? name : "";
  XFree(name);
  return title;
}

engine::Vector2 VirtualDisplay::windowSize() const {
  const XWindowAttributes window = server->attributes(server->window);
  return {static_cast<float>(window.width), static_cast<float>(window.height)};
}

void VirtualDisplay::resizeWindow(int width, int height) {
  XMoveResizeWindow(server->display, server->window, 0, 0, static_cast<unsigned>(width), static_cast<unsigned>(height));
  server->wait();
}

void VirtualDisplay::giveFocus(bool toWindow) {
  // With None as the focus, the server discards key presses.
  XSetInputFocus(server->display, toWindow ? server->window : None, RevertToNone, CurrentTime);
  server->wait();
}

void VirtualDisplay::minimiseWindow() {
  XUnmapWindow(server->display, server->window);
  server->wait();
}

void VirtualDisplay::closeWindow() {
  XEvent event{};
  // Only a request, as a window manager would send it. The program decides what to do, and the
  // window stays until it acts.
  event.xclient.type = ClientMessage;
  event.xclient.window = server->window;
  event.xclient.message_type = XInternAtom(server->display, "WM_PROTOCOLS", False);
  event.xclient.format = 32;
  event.xclient.data.l[0] = static_cast<long>(XInternAtom(server->display, "WM_DELETE_WINDOW", False));
  XSendEvent(server->display, server->window, False, NoEventMask, &event);
  server->wait();
}

void VirtualDisplay::moveMouse(engine::Vector2 place) {
  const XWindowAttributes window = server->attributes(server->window);
  // XTest counts from the corner of the screen, so the window's own place is added.
  XTestFakeMotionEvent(
      server->display, -1, window.x + static_cast<int>(place.x), window.y + static_cast<int>(place.y), 0);
  server->wait();
}

void VirtualDisplay::mouseButton(bool down) {
  XTestFakeButtonEvent(server->display, Button1, down, 0);
  server->wait();
}

void VirtualDisplay::key(const char* name, bool down) {
  // Keys go to whatever has the focus, so giveFocus(true) has to come first.
  XTestFakeKeyEvent(server->display, XKeysymToKeycode(server->display, XStringToKeysym(name)), down, 0);
  server->wait();
}

bool VirtualDisplay::isBlack(engine::Vector2 place) const {
  XImage* const image = XGetImage(
      server->display, server->window, static_cast<int>(place.x), static_cast<int>(place.y), 1, 1, AllPlanes, ZPixmap);
  // Masks off what lies above the 24 bits of colour.
  const bool black = (XGetPixel(image, 0, 0) & 0xffffff) == 0;
  XDestroyImage(image);
  return black;
}
