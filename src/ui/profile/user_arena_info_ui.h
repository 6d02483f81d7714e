// A player's runs through the arena: the best results, the runs that the player keeps, and the latest ones.
#pragma once

#include "player/contests/user_arenas.h"
#include "ui/profile/profile_tab.h"
#include "ui/ui_reuse_grid.h"

class ZorvikButton;

class UserArenaInfoUI : public ProfileTab {
public:
    using Run = std::shared_ptr<UserArenaRecord>;

    static void Describe(engine::ComponentClass&) {}
    void Init(std::uint64_t uid, const Reply& profile) override;
    void Open() override;
    void OnStarted() override;

    // Decides where Load takes its data from, and whether runs can be kept or released.
    bool isMine() const;
    void OnKeepButtonCallback(const Run& run);

private:
    // The order must match the buttons in the strip, as their positions are converted to this
    // type.
    CLASS_ENUM(TabMode, All, Keep, Recent)

    engine::Routine Load();
    void ShowAll(const std::vector<std::shared_ptr<UserArenaScenario>>& results) const;
    void ShowPage() const;
    void OnTabChanged(ZorvikButton& button);
    engine::Routine ToggleKeep(Run run);

    // Load compares this with its own copy after waiting, to drop a late reply.
    std::uint64_t m_uid = 0;
    TabMode m_tabMode = TabMode::All;
    // Set by a successful Load and cleared by Init; while it is off, Open sends a request.
    bool m_isLoaded = false;
    std::vector<Run> m_runs;  // the latest run first
};

class UserArenaInfoListItemUI : public UIReuseScrollViewCell<UserArenaInfoUI::Run> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const UserArenaInfoUI::Run& run) override;

private:
    void OnKeepButton();
    // Shared with the tab's list, so the tab acts on the same record that the row shows.
    UserArenaInfoUI::Run m_run;
};
