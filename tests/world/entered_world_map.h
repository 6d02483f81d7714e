// The sample's land as a newcomer sees it after the login, or an advanced player ("lord").
#pragma once

#include <cstdlib>

#include "core/back_button.h"
#include "core/loaded_scene_check_util.h"
#include "core/texts/localization.h"
#include "engine/drawing/camera.h"
#include "net/http_request.h"
#include "player/my_user_data.h"
#include "player/user_info.h"
#include "pvp/history/panel_history.h"
#include "sample_data.h"
#include "support/test_application.h"
#include "ui/input_state.h"
#include "ui/navigation/tutorial_ui_controller.h"
#include "world/map/world_map_controller.h"

struct EnteredWorldMap : testing::Test {
    void LogIn(const char* beginning = "") {
        if (!std::getenv("LOOK")) {  // which has chosen a language
            Localization::Load();
            Localization::SetLanguage(EnumData::Locale::EN_US);
            Localization::Reload();
        }
        // In the game the first scene makes the manager.
        app.stage().Create("BackButtonManager")->Add<BackButtonManager>();
        ::setenv("CLIENT_BEGINNING", beginning, 1);
        HttpRequest::Send("/user/login", {{"authID", std::string("20001")}});
        ASSERT_TRUE(app.WaitUntil([] { return HttpRequest::instance().HasSession(); }));
        ::unsetenv("CLIENT_BEGINNING");
        if (!*beginning) {  // the gifts of the first day would cover the map
            for (const char* const gift : {"/user/getAttendReward", "/user/getEventAttendReward"})
                HttpRequest::Send(gift, {});
            ASSERT_TRUE(app.WaitUntil([&] { return player.info->eventAttendSeq == 1; }));
        }
        // Without this call, the map leads players who come from the tutorial's battle into the lobby.
        TutorialUIController::SkipTutorialBattle();
        LoadedSceneCheckUtil::lastLoadedScene = "Login";
        app.LoadScene("WorldMap");
    }
    void Enter(const char* beginning = "") {
        LogIn(beginning);
        using Step = WorldMapController::WorldMapStep;
        // Everybody begins in the lobby.
        ASSERT_TRUE(app.WaitUntil([] { return Map() && Map()->isLobbyOn(); }));
        Map()->SwitchMode();
        ASSERT_TRUE(app.WaitUntil([] { return Map() && Map()->worldMapStep() == Step::StandBy; }));
        PanelHistory::Close();  // the history opens by itself the first time
        ASSERT_TRUE(app.WaitUntil(Util::IsUsingMainCameraInput));
        app.Step(5);
    }
    static WorldMapController* Map() { return WorldMapController::instance(); }
    engine::Object& Marker(int id) { return *Map()->GetTownObj(id); }
    // Says yes to every question until the condition holds: a question may be followed by one that helps to
    // pay.
    bool AnswerUntil(const std::function<bool()>& isDone) {
        return app.WaitUntil([&] {
            if (isDone()) return true;
            if (!Util::GetInputState()) return false;
            for (const char* const button : {"btn_purchase", "btn_yes"}) {
                const std::string path = std::string("UI Root/Common_popup_btn2/Bg/2btn/") + button;
                const engine::Object* const found = app.stage().Find(path);
                if (!found || !found->IsActive()) continue;
                app.Tap(path);
                app.Step(20);
                break;
            }
            return false;
        });
    }
    // Taps a button or place, and waits until the game takes taps again.
    void Press(const auto& place) {
        app.Tap(place);
        Wait();
    }
    void Wait() {
        app.Step(5);
        ASSERT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));
        app.Step(20);
    }
    void TapInWorld(const engine::Object& object) {
        app.Tap(engine::Camera::Main()->WorldToScreen(object.position().xy()));
    }

    const SampleData data;
    TestApplication app;
    MyUserData& player = MyUserData::instance();
};
