/*
 * Lets the player pick a guild emblem from a grid and hands the choice to the caller. Cells queue
 * themselves in m_waiting when they are filled, and OnUpdate gives one of them its picture per
 * call. A click on a cell goes through Select, which moves the frame, the previews and the button.
 * Change asks the server first if the choice needs a cost, and only a confirmed choice reaches
 * onClose.
 */
#include "guild/guild_popup_select_mark.h"

#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "engine/application.h"
#include "engine/files/resources.h"
#include "guild/guild_manager.h"
#include "guild/guild_ui_mark_name.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/button_purchase.h"

COMPONENT(GuildPopupSelectMark)
COMPONENT(GuildUIMarkListItem)

static bool IsThere(int mark) {
    return engine::Application::instance().resources().Has(SpritesLib::GetGuildMarkTexture.PathOf(mark),
                                                           engine::Textures::endings);
}
// Emblems of rank are numbered above GuildRankMarkMin: if that were 1000, rank 3 would have emblem
// 1003, and 1000 itself wouldn't count.
static bool IsOfRank(int mark) { return mark > ClientConst::GuildRankMarkMin; }

void GuildPopupSelectMark::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnChangeClicked", &GuildPopupSelectMark::OnChangeClicked);
}

void GuildPopupSelectMark::Show(Choice choice) {
    auto* const popup = Util::InstantiateOnUIRoot<GuildPopupSelectMark>(PrefabsLib::popupGuildMarkSelect());
    if (!popup) return;
    popup->m_mark = choice.current;
    popup->m_choice = std::move(choice);
    popup->ShowPanel();
}

void GuildPopupSelectMark::ShowPanelImpl() {
    std::vector<GuildMarkCellData> marks;
    const int ofRank = ClientConst::GuildRankMarkMin + m_choice.guildWarRank;
    if (m_choice.guildWarRank > 0 && IsThere(ofRank)) marks.push_back({ofRank, this});
    // The files alone set the length of the list, and the first missing number ends it: with 1, 2
    // and 4 present, 4 isn't offered.
    for (int mark = 1; IsThere(mark); ++mark) marks.push_back({mark, this});
    ButtonPurchase::Show(object().Find("Paid"), EnumData::GoodsType::Gold, ClientConst::GuildMarkCost);
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(std::move(marks));
    Select(m_mark);
}

void GuildPopupSelectMark::Select(int mark) {
    m_mark = mark;
    // Reaches only the cells that exist now; a cell filled later compares itself with m_mark in
    // UpdateData.
    for (GuildUIMarkListItem* const item : object().GetAllInChildren<GuildUIMarkListItem>())
        Util::SetObjectVisible(item->object().Find("Select"), item->m_data.mark == mark);
    Util::ShowGuildMark(object().Find("GuildMarkBig/Mark"), mark, m_choice.guildWarRank, true);
    Util::ShowGuildMark(object().Find("GuildMarkSmall/Mark"), mark, m_choice.guildWarRank);
    const bool isPaid = m_choice.needCost && !IsOfRank(mark) && mark != m_choice.freeMark;
    Util::SetObjectVisible(object().Find("Paid"), isPaid);
    Util::SetObjectVisible(object().Find("Free"), !isPaid);
}

// Loads one picture each frame, so that scrolling stays smooth.
void GuildPopupSelectMark::OnUpdate() {
    if (m_waiting.empty()) return;
    const auto [item, mark] = m_waiting.front();
    m_waiting.erase(m_waiting.begin());
    // An entry whose cell is gone or now stands for another emblem is dropped without loading.
    if (item && item->m_data.mark == mark)
        Util::SetUITexture(item->object().Find("Mark"), SpritesLib::GetGuildMarkTexture(mark));
}

void GuildPopupSelectMark::OnChangeClicked() { StartRoutine(Change()); }
engine::Routine GuildPopupSelectMark::Change() {
    // Kept aside because another click can change m_mark during the wait; the emblem that was sent
    // is put back afterwards.
    const int mark = m_mark;
    if (m_choice.needCost) {
        if (mark == m_choice.current) {
            PanelPopupCenterText::Show("동일한 문장으로는 변경할 수 없습니다.", 2);
            co_return;
        }
        const bool isFree = m_choice.guildWarRank > 0 && (IsOfRank(mark) || mark == m_choice.freeMark);
        const Reply reply = co_await GuildManager::RequestChangeMark(mark, isFree);
        if (!GuildManager::isGuildMember()) ClosePanel();
        if (!reply.success()) co_return;
    }
    m_mark = mark;
    // Set before ClosePanel, as ClosePanelImpl calls onClose only when it finds this flag.
    m_isConfirmed = true;
    ClosePanel();
}

void GuildPopupSelectMark::ClosePanelImpl() {
    if (m_isConfirmed) m_choice.onClose(m_mark);
}

// ---- An emblem in the list

void GuildUIMarkListItem::Describe(engine::ComponentClass& type) {
    type.Operation("Choose", &GuildUIMarkListItem::Choose);
}

void GuildUIMarkListItem::UpdateData(const GuildMarkCellData& data) {
    m_data = data;
    // A reused cell would show its old picture until its turn comes, so it's blanked; dropping its
    // earlier entry keeps at most one per cell in the queue.
    Util::SetUITexture(object().Find("Mark"), nullptr);
    if (!data.popup) return;
    std::erase_if(data.popup->m_waiting, [this](const auto& other) { return other.first == this; });
    data.popup->m_waiting.emplace_back(this, data.mark);
    Util::SetObjectVisible(object().Find("Select"), data.popup->m_mark == data.mark);
}

void GuildUIMarkListItem::Choose() {
    if (m_data.popup) m_data.popup->Select(m_data.mark);
}
