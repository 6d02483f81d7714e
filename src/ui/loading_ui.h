// The loading screen: a picture, a tip that suits where the player goes, and a gauge.
#pragma once

#include "core/enums/battle.h"
#include "core/enums/missions.h"
#include "engine/widgets/sprite.h"
#include "ui/ui_label_localized.h"

class LoadingUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    static LoadingUI* instance() { return ms_instance; }
    static bool IsExistInstance() { return ms_instance != nullptr; }
    static engine::Name layer();  // the layer of what must be seen while scenes change

    void SetLoadingDescString(std::string_view desc);
    void SetLoadingPercentage(float percentage, bool instantly);  // from 0 to 1
    void SetLoadingProgressActive(bool active);
    float percentage() const { return m_loadingGauge ? m_loadingGauge->fillAmount : 1; }
    bool IsFull() const { return percentage() >= 1; }
    // Chooses a tip and a picture: the downloaded one at customImgPath, if that is given.
    void SetUI(std::string_view from, std::string_view to, const std::string& customImgPath);

    void OnCreated() override { ms_instance = this; }
    void OnUpdate() override;

private:
    void ShowPercentage();
    void SetTip(std::string_view picture, EnumData::LoadingEntry entry);

    static inline engine::Ref<LoadingUI> ms_instance;
    engine::Ref<engine::Sprite> m_loadingGauge;
    engine::Ref<UILabelLocalized> m_loadingDesc, m_tipLabel;
    engine::Ref<engine::Label> m_percentageLabel;
    engine::Ref<engine::TextureView> m_loadingScene;
    std::vector<std::string> m_loadingSceneScenario;  // pictures on the way to a story
    std::vector<std::string> m_loadingSceneWorldMap;  // pictures on all other ways

    // The gauge runs without a tween: the coming scene may stop all tweens, and the loader waits until it is
    // full.
    float m_gaugeFrom = 0, m_gaugeTo = 0;
    float m_gaugeTime = 1;  // the share of the way from m_gaugeFrom to m_gaugeTo
};

// The kind of tips that suit the change of scene, beside the general ones.
EnumData::LoadingEntry GetLoadingEntry(std::string_view from, std::string_view to, EnumData::BattleMode mode);

namespace Util {

// Lifts a popup above the loading screen, when there is one, until the new scene is shown.
void CheckLoadingUIPopup(engine::Object& popup);

}  // namespace Util
