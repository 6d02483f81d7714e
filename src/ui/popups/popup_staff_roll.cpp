/*
 * Plays the credits over their own music and then starts the earlier music again. Show starts
 * Present on the BGM player; it opens the popup and waits until that is gone. Showing the panel
 * starts Roll on the popup itself, which fills the table, moves it upwards frame by frame and
 * closes the panel, and so lets Present go on to its last step.
 */
#include "ui/popups/popup_staff_roll.h"

#include "core/build.h"
#include "core/looks/bgm_player.h"
#include "core/looks/prefabs_lib.h"
#include "data/tables/texts.h"
#include "engine/application.h"
#include "engine/widgets/widget.h"
#include "ui/construction.h"
#include "ui/widget_util.h"

COMPONENT(PopupStaffRoll)

void PopupStaffRoll::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Field("table", &PopupStaffRoll::m_table);
    type.Field("firstMusic", &PopupStaffRoll::m_firstMusic);
    type.Field("secondMusic", &PopupStaffRoll::m_secondMusic);
}

engine::RoutineHandle PopupStaffRoll::Show() {
    static engine::RoutineHandle running;
    // The routine runs on the BGM player because it must outlast the popup to start the music
    // again. A call during a run gets the handle of that run.
    if (!running.IsRunning()) running = BGMPlayer::instance().StartRoutine(Present());
    return running;
}

engine::Routine PopupStaffRoll::Present() {
    const engine::Ref popup = Util::InstantiateOnUIRoot<PopupStaffRoll>(PrefabsLib::staffRoll());
    if (!popup) co_return;
    BGMPlayer& music = BGMPlayer::instance();
    const engine::AudioSource* const playing = music.playingBgm();
    // The clip must be noted before the music stops.
    const engine::AudioClipPtr before = playing ? playing->clip : nullptr;
    music.StopImmediately();
    popup->DepthGrade = DepthManager::Grade::Urgent1st;
    popup->ShowPanel();
    co_await engine::While([popup] { return popup != nullptr; });
    music.Play(before, true);
}

void PopupStaffRoll::ShowPanelImpl() { StartRoutine(Roll()); }

// Fills the list and gives the number of its rows.
int PopupStaffRoll::Fill() {
    engine::Object& table = m_table->object();
    for (const StaffRoll& line : Rows<StaffRoll>()) {
        if (!Util::OpenedContentByCountryCode(line.country)) continue;
        const engine::Object* const row = Util::InstantiateOn(PrefabsLib::staffRollChild(), &table);
        if (!row) return 0;
        Util::SetUILabel(row->Find("Title"), line.title);
        // A row with a title keeps the prefab's own texts for position and name.
        if (!line.title.empty()) continue;
        Util::SetUILabel(row->Find("Position"), line.position);
        Util::SetUILabel(row->Find("Name"), line.name);
    }
    m_table->Reposition();
    return table.childCount();
}

engine::Routine PopupStaffRoll::EndFirstMusic() {
    co_await engine::Seconds(2);  // the second piece begins under it
    Util::SetObjectVisible(m_firstMusic, false);
}

engine::Routine PopupStaffRoll::Roll() {
    if (!m_table) co_return;
    constexpr float speed = 120;  // units a second
    const int rows = Fill();
    engine::Object& table = m_table->object();
    const auto* const row = rows > 0 ? table.Child(0)->Get<engine::Widget>() : nullptr;
    // The way ends five row heights past the list: 100 rows of 40 units make 4200, which takes 35
    // seconds from 0. Without rows the end is 0.
    const float end = row ? row->height() * static_cast<float>(rows + 5) : 0;
    for (float y = table.localPosition().y; y < end; y = table.localPosition().y) {
        table.SetLocalPosition(
            {table.localPosition().x, y + speed * engine::Application::instance().time().delta});
        // The second piece starts once y has passed a third of the end, 1400 of 4200. Its active
        // flag keeps later frames from starting it again.
        if (y > end / 3 && m_secondMusic && !m_secondMusic->IsActiveSelf()) {
            m_secondMusic->SetActive(true);
            StartRoutine(EndFirstMusic());
        }
        co_await engine::NextFrame();
    }
    co_await engine::Seconds(2);
    ClosePanel();
}
