// The profile of a player, whom the game calls a nation: who that is, and tabs about heroes, nation and
// battles.
#pragma once

#include "net/http_request.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupUserInfo : public ZorvikUIModalPopup {
public:
    CLASS_ENUM(Tab, Default, Nation, BattleMap, RecentCompetition, Arena)
    using Grade = DepthManager::Grade;

    static void Describe(engine::ComponentClass& type);

    // Asks the server, and then fills the window that is open, or a new one. The callback hears that it went
    // well.
    static void Show(std::uint64_t uid, Tab tab = Tab::Default, engine::Callback<void()> validCallback = {},
                     Grade depth = Grade::Normal5th);
    static void Show(const std::string& nationName, engine::Callback<void()> validCallback = {});
    static void Close();

    // Who watches a replay from here comes back to it on the world map.
    static void ReopenAfterReplay(std::uint64_t uid) { s_reopened = uid; }
    static void CheckReopen();

    void OnStarted() override;

private:
    struct Search {
        RequestArgument whom;
        std::uint64_t uid = 0;  // 0: the answer tells
        std::optional<Tab> tab = {};
        std::optional<Grade> depth = {};
        engine::Callback<void()> validCallback = {};
    };
    static engine::Routine Load(Search search);

    void Fill(std::uint64_t uid, const Reply& profile);
    void ShowHead() const;
    void ShowFollowing() const;
    void ShowTab();
    bool IsOpenTo(Tab tab) const;
    void OnTabChanged(ZorvikButton& button);
    void ClosePanelImpl() override;

    void OnFavorite();
    engine::Routine ToggleFollowing();
    void OnVisit();
    void OnPrivacySetting();
    void OnWatch();
    void OnInvite();

    static inline engine::Ref<PopupUserInfo> s_open;
    static inline std::uint64_t s_reopened = 0;  // 0: nobody

    std::uint64_t m_uid = 0;
    Reply m_profile;
    Tab m_tab = Tab::Default;
    bool m_wasFollowed = false;       // when the profile was told
    bool m_hasLiftedClassic = false;  // what the classic scenario restricts
};
