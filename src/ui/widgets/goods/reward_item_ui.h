// A place for a reward of any kind: goods, an item, a hero, a rune or a box.
#pragma once

#include "core/texts/localized_text.h"
#include "engine/objects/callback.h"
#include "engine/objects/object.h"
#include "player/goods/reward_info.h"

class RewardItemUI : public engine::Component {
public:
    CLASS_ENUM(FrameType, none, silver, gold)
    using ClickHandler = engine::Callback<void(RewardItemUI&)>;

    // A tap opens the reward's tooltip, or does what it is told.
    void SetRewardInfo(const RewardInfo& reward);
    void SetRewardInfo(const RewardInfo& reward, ClickHandler onClick);
    void ShowTooltip() const;

    void SetIsDim(bool isDim) const;
    bool selected() const;
    void SetSelected(bool selected) const;
    void SetFrame(FrameType frame) const;  // none leaves it as it is
    void SetDesc(LocalizedText text) const;

private:
    template <class Icon>
    Icon* MakeIcon(const engine::Object* prefab);

    ClickHandler m_onClick;
};

// One of the rewards on the way to a mission's end: an item, by a picture that the mission has for it.
class ExploitRewardUI : public engine::Component {
public:
    void UpdateUI(int itemId, std::string_view icon, bool isObtained) const;
};
