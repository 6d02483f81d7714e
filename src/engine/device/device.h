// Small services of the device.
#pragma once

#include <string>

namespace engine {

// One short pulse. Devices without a motor stay still.
void Vibrate();

std::string GetSystemName();  // "Linux"
bool IsDesktop();             // else a phone or a tablet
// Whether typing brings up a keyboard that covers the lower half of the screen.
bool HasScreenKeyboard();

// The device's description for statistics and support.
struct DeviceDescription {
    std::string model, name, type, system, processor;
    int processorCount = 0, memory = 0;  // in megabytes
};
DeviceDescription DescribeDevice();

// The graphics card and its driver; known once the card has been opened.
struct GraphicsDescription {
    std::string name, vendor, version;
};
GraphicsDescription DescribeGraphics();

// Names the network over which the device reaches others; empty without one, or where nobody can tell.
std::string GetNetwork();

void SetClipboard(const std::string& text);
std::string GetClipboard();

// Tells the player something while the game has no window.
void TellWithoutWindow(const std::string& title, const std::string& text);

// Opens a web page or a page of the store outside the client. Any other address is refused, since it could
// start a program. Without a screen nothing opens.
bool OpenPage(const std::string& address);
// The page that was asked for last.
const std::string& LastOpenedPage();

}  // namespace engine
