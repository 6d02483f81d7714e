/*
 * Previews the souls that piles of runes give, then has the server decompose the piles.
 * ShowPanelImpl draws the sums from GetSouls, and HasRoom holds the same sums against the limit
 * before Run may start. Run works m_piles off from the front, waits for each reply, and at the end
 * closes the popup and calls back if something was decomposed. m_request keeps a second tap from
 * starting another run over the same piles.
 */
#include "heroes/runes/popup_rune_decomposition.h"

#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/number_util.h"
#include "data/tables/runes.h"
#include "engine/widgets/grid.h"
#include "heroes/runes/rune_requests.h"
#include "net/http_request.h"
#include "player/goods/goods.h"
#include "player/goods/user_runes.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/tooltips/icon_tooltips.h"
#include "ui/widgets/goods/item_ui.h"

COMPONENT(PopupRuneDecomposition)

void PopupRuneDecomposition::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnBtnDecomposition", &PopupRuneDecomposition::OnBtnDecomposition);
}

void PopupRuneDecomposition::Show(std::vector<Pile> piles, engine::Callback<void()> onDecomposition) {
    auto* const popup =
        Util::InstantiateOnUIRoot<PopupRuneDecomposition>(PrefabsLib::popupRuneDecomposition());
    if (!popup) return;
    // The piles have to be in place before the panel opens, because ShowPanelImpl computes the
    // souls from them.
    popup->m_piles = std::move(piles);
    popup->m_onDecomposition = std::move(onDecomposition);
    popup->ShowPanel();
}

static const Rune* RowOf(std::uint64_t srl) {
    const auto& rune = (*Mine().userRuneItems)[srl];
    return rune ? rune->runeInfo() : nullptr;
}

std::vector<std::pair<int, int>> PopupRuneDecomposition::GetSouls() const {
    std::vector<std::pair<int, int>> souls;
    for (const Pile& pile : m_piles) {
        const Rune* const rune = RowOf(pile.srl);
        if (!rune) continue;
        auto known = std::ranges::find(souls, rune->decomposeType, &std::pair<int, int>::first);
        // Souls of one type are added up: 3 runes giving 2 each and 1 rune giving 5 of the same
        // type make a single entry of 11. The insertion can move the vector's contents, so `known`
        // takes the iterator it returns.
        if (known == souls.end()) known = souls.insert(known, {rune->decomposeType, 0});
        known->second += rune->decomposeAmount * pile.amount;
    }
    return souls;
}

void PopupRuneDecomposition::ShowPanelImpl() {
    engine::Object* const grid = object().Find("Grid");
    for (const auto& [itemId, amount] : GetSouls()) {
        engine::Object* const cell =
            Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/instance/inst_item"), grid);
        auto* const icon = cell ? cell->GetInChildren<ItemUI>(true) : nullptr;
        if (!icon) return;
        icon->SetItem(itemId, amount);
        icon->OnClickHandler = [](const ItemUI& item) { IconTooltip::Show(item); };
    }
    if (grid) grid->Get<engine::Grid>()->Reposition();
}

bool PopupRuneDecomposition::HasRoom() const {
    for (const auto& [itemId, amount] : GetSouls()) {
        // Each type is checked by itself, and one that doesn't fit stops the whole decomposition.
        // Reaching the limit exactly is allowed: if it were 1000, 990 and 10 would pass, 990 and
        // 11 would not.
        if (Util::GetItemCount(itemId) + amount <= ClientConst::MaxSoulAmount) continue;
        PanelPopup1BtnConfirm::ShowPopup(
            "분해 불가",
            {"영혼은 {0}개를 초과할 수 없어 분해를 진행할 수 없습니다.",
             Util::Commify(ClientConst::MaxSoulAmount)},
            {.depthGrade = DepthManager::Grade::Urgent5th, .ignoreTappingOutside = true});
        return false;
    }
    return true;
}

void PopupRuneDecomposition::OnBtnDecomposition() {
    // The running request is checked first, so a tap during a run doesn't bring up the message
    // about room either.
    if (!m_request.IsRunning() && HasRoom()) m_request = StartRoutine(Run());
}

engine::Routine PopupRuneDecomposition::Run() {
    // Only a single pile is looked up here, so the extra question about the highest tier is asked
    // for one pile and not for several.
    const Rune* const first = m_piles.size() == 1 ? RowOf(m_piles.front().srl) : nullptr;
    if (first && PermanentDataUtil::IsMaxRuneTier(first->tier)) {
        const engine::Ref question = PanelPopup2Buttons::CreateInstance();
        if (!question) co_return;
        question->SetTitle("분해 확인");
        question->SetLabel2("최고 등급 보패가 분해 대상에 포함되어 있습니다. 정말 분해하시겠습니까?");
        question->SetYesReverse("확인");
        question->ShowPanel();
        if (!co_await WaitForYes(question)) co_return;
    }
    // This is fixed before the loop because m_piles shrinks. Of 11 piles one is left after the
    // first round, and it must still be requested as a whole.
    const bool isOnePile = m_piles.size() == 1;
    // Piles are removed as soon as they are decomposed, so that a later failure doesn't request them again.
    constexpr std::size_t atOnce = 10;
    bool isAnyGone = false;
    while (!m_piles.empty()) {
        // 23 piles go out as 10, 10 and 3. The first failure ends the loop, and what was
        // decomposed before it still counts for the callback.
        const std::size_t count = std::min(atOnce, m_piles.size());
        if (!co_await (isOnePile ? RequestPart() : Request(count))) break;
        m_piles.erase(m_piles.begin(), m_piles.begin() + static_cast<std::ptrdiff_t>(count));
        isAnyGone = true;
    }
    // The callback is moved into the routine, so that calling it after ClosePanel doesn't need a
    // member of the closed popup.
    const auto onDecomposition = std::move(m_onDecomposition);
    ClosePanel();
    if (isAnyGone) onDecomposition();
}

engine::RoutineOf<bool> PopupRuneDecomposition::RequestPart() {
    const Pile pile = m_piles.front();
    // ShowResponseError is true when there was an error, hence the negation: true here means that
    // the pile was decomposed.
    co_return !RuneUtil::ShowResponseError(co_await HttpRequest::SendAndWait(
        "/rune/decomposeRune", {{"runeSrl", pile.srl}, {"amount", pile.amount}}));
}
engine::RoutineOf<bool> PopupRuneDecomposition::Request(std::size_t count) {
    std::vector<std::uint64_t> srls;
    // Only the serials are sent, without amounts. `count` must not exceed the number of piles,
    // which Run ensures.
    for (std::size_t i = 0; i < count; ++i) srls.push_back(m_piles[i].srl);
    co_return !RuneUtil::ShowResponseError(
        co_await HttpRequest::SendAndWait("/rune/decomposeRunes", {{"runeSrls", srls}}));
}
