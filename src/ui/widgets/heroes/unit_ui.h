// A hero's face in the frame of its grade.
#pragma once

#include "player/goods/reward_info.h"
#include "ui/widgets/goods/icon.h"

class UserUnit;

class UnitUI : public Icon<UnitUI> {
public:
    static void Describe(engine::ComponentClass& type) { Icon::Describe(type); }

    void SetUserUnit(const UserUnit* unit);  // null changes nothing
    // An impossible id changes nothing. Heroes that were paid for have their own background.
    void SetUnit(int unitId, int skinItemId, bool isCash = false);
    void SetReward(const RewardInfo& reward);  // throws for rewards that are no heroes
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
