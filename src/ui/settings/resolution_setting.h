// The size of the game's picture. Desktops let the player choose it, phones don't.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/enums/platform.h"
#include "core/texts/localized_text.h"
#include "engine/objects/object.h"
#include "engine/objects/routine.h"

namespace Game::Setting {

struct Resolution {
    int width = 0, height = 0;
    friend bool operator==(const Resolution&, const Resolution&) = default;
};

namespace ResolutionHelper {
std::string ToSimpleString(Resolution resolution);  // "1280 x 720"
std::optional<Resolution> TryParseResolution(std::string_view text);
}  // namespace ResolutionHelper

// The resolutions that a platform lets its players choose.
struct ResolutionMetaData {
    std::vector<Resolution> supportedResolutions;
    Resolution defaultResolution;  // the resolution for a window
    bool canChoose = false;
};
ResolutionMetaData GetMetaData(EnumData::PlatformType platform, const std::vector<Resolution>& offered,
                               Resolution current);

namespace ResolutionSetting {
ResolutionMetaData meta();  // the choices on this device
// Whether the player has chosen full screen; without a choice, whether the screen is in that mode.
bool fullscreen();
std::string curResolution();
bool Apply();  // restores the choice of an earlier run; false when there is none
}  // namespace ResolutionSetting

// The controls of the resolution: a switch between window and full screen, and a list of sizes. A choice is
// seen at once, and taken back unless the player agrees.
class UIResolutionSetting : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnStarted() override;

private:
    struct Screen {
        Resolution resolution;
        bool isFull = false;
    };
    class Trial;
    static Screen Now();
    static void Set(const Screen& screen);
    void UpdateUI() const;
    void FillList(const ResolutionMetaData& meta);
    void OnClickFullScreen();
    void OnClickResolution();
    engine::Routine ChangeSize(Resolution resolution);
    engine::Routine ChangeMode(bool isFull);
    engine::RoutineOf<bool> IsAccepted(LocalizedText title, LocalizedText question);
};

}  // namespace Game::Setting
