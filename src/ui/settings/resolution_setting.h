// How large the game's picture is. On a desktop the player chooses, on phones the device does.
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

// What a platform lets its players choose.
struct ResolutionMetaData {
    std::vector<Resolution> supportedResolutions;
    Resolution defaultResolution;  // of a window
    bool canChoose = false;
};
ResolutionMetaData GetMetaData(EnumData::PlatformType platform, const std::vector<Resolution>& offered,
                               Resolution current);

namespace ResolutionSetting {
ResolutionMetaData meta();  // of this device
// What the player has chosen, else how the screen is.
bool fullscreen();
std::string curResolution();
bool Apply();  // the choice of an earlier run; false when there is none
}  // namespace ResolutionSetting

// The controls: a switch between window and full screen, and a list of sizes. Each choice is seen at once and
// taken back unless the player agrees.
class UIResolutionSetting : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnStarted() override;

private:
    struct Screen {
        Resolution resolution;
        bool isFull = false;
    };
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
