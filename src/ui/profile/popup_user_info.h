// The profile of a player, whom the game calls a nation: a head, and tabs about heroes, nation and battles.
#pragma once

#include "core/of_player.h"
#include "net/http_request.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupUserInfo : public ZorvikUIModalPopup {
public:
    CLASS_ENUM(Tab, Default, Nation, BattleMap, RecentCompetition, Arena)
    using Grade = DepthManager::Grade;

    static void Describe(engine::ComponentClass& type);

    // Asks the server for a profile, and shows it in the open window or in a new one. The callback runs only
    // if that succeeds.
    static void Show(std::uint64_t uid, Tab tab = Tab::Default, engine::Callback<void()> validCallback = {},
                     Grade depth = Grade::Normal5th);
    static void Show(const std::string& nationName, engine::Callback<void()> validCallback = {});
    static void Close();

    // Makes the world map open this profile again after a replay that was started from it.
    static void ReopenAfterReplay(std::uint64_t uid) { s_reopened = uid; }
    static void CheckReopen();

    void OnStarted() override;

private:
    struct Search {
        RequestArgument whom;
        std::uint64_t uid = 0;  // 0: the reply tells it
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
    void OnLetter();
    void OnPrivacySetting();
    void OnChangeFace();
    void OnWatch();
    void OnInvite();

    static inline engine::Ref<PopupUserInfo> s_open;
    static inline OfPlayer<std::uint64_t> s_reopened;  // 0: no profile

    std::uint64_t m_uid = 0;
    Reply m_profile;
    Tab m_tab = Tab::Default;
    bool m_wasFollowed = false;       // whether the player was followed when the profile was loaded
    bool m_hasLiftedClassic = false;  // the classic scenario's levels are off until the profile closes
};
