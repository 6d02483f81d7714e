// The guild's store: what is in it, what came in and went out, and how officers hand it out to members.
#pragma once

#include "core/enum.h"
#include "guild/guild_history.h"
#include "guild/guild_member_list_view.h"
#include "guild/guild_storage.h"
#include "guild/presents/present_shares.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;

class GuildPanelPresent : public ZorvikUIModalPopup {
public:
    CLASS_ENUM(HistoryType, All, Gain, Present)
    CLASS_ENUM(InvenFilterType, All, Goods, Tools, Items)

    static void Describe(engine::ComponentClass& type);
    static void Show();
    void OnSelectedInven(const GuildItem& item);

private:
    void ShowPanelImpl() override;
    void ClosePanelImpl() override;
    engine::Routine Request(bool isForNewest = false);
    void OnGuildError(const std::string& errorType, bool& isHandled);
    void UpdateStorageUI();
    void UpdateHistoryUI();
    void OnHistoryTabChanged(ZorvikButton& tab);
    void OnFilterChanged(ZorvikButton& tab);

    HistoryType m_curHistory = HistoryType::All;
    static inline InvenFilterType ms_curFilter = InvenFilterType::All;  // kept for the next time
    bool m_knowsPresents = false;  // earlier presents are known; nothing is handed out before
    std::vector<GuildPresentHistory> m_gains, m_presents;  // all pages so far
    int m_storageLastSrl = 0, m_presentLastSrl = 0;
    engine::RoutineHandle m_request;
};

struct GuildInvenCellData {
    GuildItem item;
    engine::Ref<GuildPanelPresent> panel;
};
class GuildUIInventoryItem : public UIReuseScrollViewCell<GuildInvenCellData> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const GuildInvenCellData& data) override;

private:
    void ItemClicked();
    GuildInvenCellData m_data;
};

class GuildUIPresentHistoryListItem : public UIReuseScrollViewCell<GuildPresentHistory> {
public:
    void UpdateData(const GuildPresentHistory& history) override;
};

// ---- Handing out

class GuildPopupSharePresent : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(const GuildItem& item, engine::Callback<void()> onPresented);

private:
    friend class GuildUIPresentMemberListItem;
    void Fill();
    void UpdateSliders();
    void SetAmount(std::size_t member, int amount);
    int most(std::size_t member) const;
    std::size_t PlaceOf(const GuildMember& member) const;

    void OnPresentClicked() { StartRoutine(Present()); }
    void OnFairPresentClicked();
    void TellShortage() const;
    void OnWeeklyRagePointPresentClicked();
    void OnWeeklyContributionPresentClicked();
    void OnWeeklyActivityPointPresentClicked();
    void PresentByPoint(int (GuildMember::*point)() const);
    engine::Routine Present();

    GuildItem m_item;
    int m_maxAmount = 0, m_step = 1;
    engine::Callback<void()> m_onPresented;
    std::vector<std::shared_ptr<GuildMember>> m_members;
    std::vector<PresentShares::Share> m_shares;  // the shares of m_members
};

class GuildUIPresentMemberListItem : public GuildUIRecruitMemberListItem {
public:
    void UpdateData(const GuildUIMemberListObject::Entry& entry) override;

private:
    bool m_isFilling = false;
};

// How much of a thing each member may get, and has got.
class GuildPopupPresentCondition : public ZorvikUIModalPopup {
public:
    static void Show(const GuildItem& item);
};
