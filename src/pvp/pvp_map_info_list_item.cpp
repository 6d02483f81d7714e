/*
 * Shows one map as a picture with name, mode and selection mark, and can play a short draw that
 * flips through the competition's pictures before it stops at a given map. Both ways write to the
 * same child objects, and the draw ends by calling UpdateUI for the final look. m_draw holds the
 * running draw, so that a new one can stop it.
 */
#include "pvp/pvp_map_info_list_item.h"

#include "core/looks/sounds_lib.h"
#include "core/looks/sprites_lib.h"
#include "data/tables/competitions.h"
#include "engine/application.h"
#include "engine/device/sound.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"

COMPONENT(PvpMapInfoListItem)

using EnumData::BattleMode;

void PvpMapInfoListItem::UpdateUI(BattleMode battleMode, int warId, bool isSelected) const {
    const bool isOfCompetition =
        battleMode == BattleMode::Competition_Annihilation || battleMode == BattleMode::Competition_Brawl;
    // At most one of the two rows is found. An id that isn't in its table looks the same as a mode
    // without maps: the random picture, name and mark.
    const CompetitionMap* const map = isOfCompetition ? Rows<CompetitionMap>()[warId] : nullptr;
    const AnnihilationWar* const war =
        battleMode == BattleMode::AnnihilationWar ? Rows<AnnihilationWar>()[warId] : nullptr;
    ShowPicture(map ? map->battleMapImage : war ? war->battleMapImage : Text("PVPMapThumbnail_Random"));
    // Draw hides these labels while it runs, so they have to be turned on again here.
    for (const char* const label : {"Name", "Mode"}) Util::SetObjectVisible(object().Find(label), true);
    Util::SetUILabel(object().Find("Name"), map ? map->name : war ? war->name : Text("무작위"));
    Util::SetUILabel(object().Find("Mode"), map ? map->displayMode : Text());
    Util::SetObjectVisible(object().Find("Random"), !map && !war);
    Util::SetObjectVisible(object().Find("Select"), isSelected);
}

void PvpMapInfoListItem::ShowPicture(std::string_view name) const {
    Util::SetUITexture(object().Find("Picture"), SpritesLib::GetAnnihilationWarBattleMapTexture(name));
}

void PvpMapInfoListItem::ShowRandomMap(int warId, engine::Callback<void()> onEnd) {
    // Two draws at once would write to the same picture by turns.
    m_draw.Stop();
    m_draw = StartRoutine(Draw(warId, std::move(onEnd)));
}
engine::Routine PvpMapInfoListItem::Draw(int warId, engine::Callback<void()> onEnd) {
    constexpr double seconds = 1.5;
    const auto& maps = Rows<CompetitionMap>();
    const CompetitionMap* const chosen = maps[warId];
    // An unknown map has nothing to draw, but onEnd is still called so that the caller can go on.
    if (!chosen) co_return onEnd();
    const auto now = [] { return engine::Application::instance().time().sinceStart; };
    const double begin = now();
    for (const char* const label : {"Name", "Mode", "Random"})
        Util::SetObjectVisible(object().Find(label), false);
    std::vector<Text> pictures;
    for (const CompetitionMap& map : maps)
        if (!std::string_view(map.battleMapImage).empty()) pictures.push_back(map.battleMapImage);
    std::size_t passing = 0;
    float delay = 0.05f;
    // Each picture stays 0.01 seconds longer than the one before, so the draw slows down. Waits of
    // 0.05, 0.06 and so on add up to 1.43 seconds after 13 pictures, so about 14 are shown before
    // the 1.5 seconds are over.
    for (; now() - begin < seconds; delay += 0.01f) {
        // The remainder starts the pictures over when there are few. The check also keeps it from
        // dividing by zero when no map has one.
        if (!pictures.empty()) ShowPicture(pictures[passing++ % pictures.size()]);
        engine::SoundManager::PlaySE(SoundsLib::m_audioclip_tooltip());
        co_await engine::RealSeconds(delay);
    }
    ShowPicture(chosen->battleMapImage);
    // The chosen picture stands alone for one more step before name and message appear.
    co_await engine::RealSeconds(delay);
    UpdateUI(BattleMode{chosen->battleMode}, warId, false);
    PanelPopupCenterText::Show({"[{0}] 전장이 결정되었습니다.", LocalizedText(chosen->name).Build()}, 2);
    onEnd();
}
