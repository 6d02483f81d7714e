// A hero's face in the frame of its grade.
#pragma once

#include "player/goods/reward_info.h"
#include "ui/widgets/goods/icon.h"

class UserUnit;

class UnitUI : public Icon<UnitUI> {
public:
    static void Describe(engine::ComponentClass& type) { Icon::Describe(type); }

    void SetUserUnit(const UserUnit* unit);  // none changes nothing
    // Neither does an id that can't be. Heroes that were paid for have a background of their own.
    void SetUnit(int unitId, int skinItemId, bool isCash = false);
    void SetReward(const RewardInfo& reward);  // throws for one that is no hero
    void SetFace(int faceId, int faceType);
    void SetUnknown();

    int UnitId() const { return m_unitId; }
    int SkinItemId() const { return m_skinItemId; }
    const std::optional<RewardInfo>& rewardInfo() const { return m_reward; }
    bool IsValid() const override;

private:
    void Show(std::shared_ptr<engine::Texture> face, bool isCash);

    int m_unitId = 0, m_skinItemId = 0;
    std::optional<RewardInfo> m_reward;
};
