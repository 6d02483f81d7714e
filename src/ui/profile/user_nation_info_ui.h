// A nation's achievements, and on a second page its progress in the stories.
#pragma once

#include "ui/profile/profile_tab.h"

class UserNationInfoUI : public ProfileTab {
public:
    static void Describe(engine::ComponentClass& type);
    void Init(std::uint64_t uid, const Reply& profile) override;
    void Open() override;

private:
    CLASS_ENUM(InfoType, Nation, Story, Num)

    void TogglePage();
    engine::Routine Load(InfoType page);
    void ShowNation(const JsonObject& nation) const;
    void ShowRaids(const JsonObject& nation) const;
    void ShowStories(const JsonObject& stories) const;

    std::uint64_t m_uid = 0;
    InfoType m_infoType = InfoType::Nation;
    std::array<bool, 2> m_isLoaded{};
};
