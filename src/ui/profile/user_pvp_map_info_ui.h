// A player's results against others on each field, in competitions and in the annihilation war.
#pragma once

#include "ui/profile/profile_tab.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"

class UserPvpMapInfoUI : public ProfileTab {
public:
    CLASS_ENUM(PvpType, Competition, Annihilation)

    static void Describe(engine::ComponentClass&) {}
    void OnStarted() override;
    void Init(std::uint64_t uid, const Reply& profile) override;
    void Open() override;

private:
    void OnTabChanged(ZorvikButton& tab);
    engine::Routine Load();
    void UpdateUI() const;

    std::uint64_t m_uid = 0;
    PvpType m_curTab = PvpType::Competition;
    json::value m_info;  // the results of both kinds; null until the server has answered
};
