// Shows a reward of any kind: goods, an item, a hero, a rune or a box.
#pragma once

#include "core/texts/localized_text.h"
#include "engine/objects/callback.h"
#include "engine/objects/object.h"
#include "player/goods/reward_info.h"

class RewardItemUI : public engine::Component {
public:
    CLASS_ENUM(FrameType, none, silver, gold)
    using ClickHandler = engine::Callback<void(RewardItemUI&)>;

    // Shows a reward. A tap opens the reward's tooltip, or calls onClick.
    void SetRewardInfo(const RewardInfo& reward);
    void SetRewardInfo(const RewardInfo& reward, ClickHandler onClick);
    void ShowTooltip() const;

    void SetIsDim(bool isDim) const;
    bool selected() const;
    void SetSelected(bool selected) const;
    void SetFrame(FrameType frame) const;  // FrameType::none keeps the present frame
    void SetDesc(LocalizedText text) const;

private:
    template <class Icon>
    Icon* MakeIcon(const engine::Object* prefab);

    ClickHandler m_onClick;
};

// A reward on the way to a mission's end: an item, with the mission's own picture for it.
class ExploitRewardUI : public engine::Component {
public:
    void UpdateUI(int itemId, std::string_view icon, bool isObtained) const;
};
