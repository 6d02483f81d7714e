/*
 * Builds one window out of the basic widget templates, fills it with Korean, English and Japanese
 * words, and fails if anything is logged on the way. For each language the placeholders in the XML
 * are replaced, the window is put under a fresh UI root, and a tab is selected. Then text is typed
 * into the input field. Two pictures per language are saved for a person to look at, since the log
 * can't tell whether a layout looks right.
 */
#include <gmock/gmock.h>

#include "engine/objects/template.h"
#include "engine/widgets/ui_root.h"
#include "support/test_application.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"

using namespace engine;

// Every basic widget in one window, in three languages: have a look at build/pictures when you change one.
TEST(BaseTemplates, LoadWithoutAWarning) {
    // Words in capitals between tags are placeholders. LONG stands both in a list row and in a
    // label of 440 by 64, to show how long text fits. In one column the five rows of 92 need 460
    // units, more than the 360 of the list, so its end is put to use too.
    constexpr std::string_view window = R"(
        <use template="Prefabs/UI/Window"><Sprite size="1200,680"/>
            <at path="Title/Label"><Label>TITLE</Label></at>
            <object name="tabs" position="-480,226"><ZorvikTabButtons/>
                <use template="Prefabs/UI/Tab" name="tab1"><at path="Label"><Label>ONE</Label></at></use>
                <use template="Prefabs/UI/Tab" name="tab2" position="190,0"><at path="Label"><Label>TWO</Label></at></use>
            </object>
            <use template="Prefabs/UI/ScrollList" name="list" position="-280,8"><Sprite size="560,360"/>
                <at path="Scroll View/Grid">
                    <Grid cellSize="520,92"/>
                    <use template="Prefabs/UI/Row"><Sprite size="516,86"/><at path="Label"><Label>TEXT</Label></at></use>
                    <use template="Prefabs/UI/Row"><Sprite size="516,86" sprite="row_selected"/><at path="Label"><Label>LONG</Label></at></use>
                    <use template="Prefabs/UI/Row"><Sprite size="516,86"/><at path="Label"><Label>ONE</Label></at></use>
                    <use template="Prefabs/UI/Row"><Sprite size="516,86"/><at path="Label"><Label>TWO</Label></at></use>
                    <use template="Prefabs/UI/Row"><Sprite size="516,86"/><at path="Label"><Label>ONE</Label></at></use>
                </at>
            </use>
            <use template="Prefabs/UI/TextInput" name="input" position="280,156"><at path="Label"><Label>HINT</Label></at></use>
            <use template="Prefabs/UI/Toggle" name="toggle" position="230,82"><Toggle value="true"/><at path="Label"><Label>ONE</Label></at></use>
            <use template="Prefabs/UI/Switch" name="switch" position="480,82"/>
            <use template="Prefabs/UI/Switch" name="off" position="-480,-228"><ToggleButtonUI isOn="false"/></use>
            <use template="Prefabs/UI/Slider" name="slider" position="250,14"><Slider value="0.4"/></use>
            <use template="Prefabs/UI/Gauge" name="gauge" position="220,-40"><ProgressBar value="0.7"/></use>
            <use template="Prefabs/UI/TextValue" position="450,-40"><Label>12,500</Label></use>
            <use template="Prefabs/UI/TextSmall" position="280,-96"><Label size="440,64">LONG</Label></use>
            <use template="Prefabs/UI/ButtonMain" name="yes" position="130,-260"><at path="Label"><Label>YES</Label></at></use>
            <use template="Prefabs/UI/Button" name="no" position="370,-260"><at path="Label"><Label>NO</Label></at></use>
            <use template="Prefabs/UI/Button" name="off" position="-130,-260"><Button enabled="false"/><at path="Label"><Label>NO</Label></at></use>
        </use>)";
    // The words follow the order of the keys below: title, two short words, a text, a long text, a
    // hint, yes and no. A word in the wrong place would still load, and only the pictures would
    // show it. Words go into the XML as they are, so they may not contain characters such as < or
    // &.
    const std::map<std::string, std::array<std::string, 8>> languages{
        {"ko",
         {"장수 목록", "보병", "기병", "성문을 지키는 창의 명수",
          "새벽에 불어온 강바람이 강을 건너던 함대를 모두 불태웠다.", "국명을 입력하세요.", "확인", "취소"}},
        {"en",
         {"Officers", "Infantry", "Cavalry", "The spear that holds the gate",
          "The wind at dawn carried the fire across the river and burnt the fleet.", "Name your nation",
          "Confirm", "Cancel"}},
        {"ja",
         {"武将一覧", "歩兵", "騎兵", "城門を守る槍の名手", "夜明けの風が吹き、川を渡る船団は炎に包まれた。",
          "国名を入力してください。", "決定", "取消"}}};
    for (const auto& [language, words] : languages) {
        std::string xml(window);
        constexpr const char* keys[] = {"TITLE", "ONE", "TWO", "TEXT", "LONG", "HINT", "YES", "NO"};
        for (int i = 0; i < 8; ++i) {
            const std::string key = std::string(keys[i]);
            // The brackets make only a whole label match, so names and attributes stay as they
            // are. For YES, the three letters after ">" become "Confirm", giving ">Confirm<". The
            // search starts over each time, because ONE and others occur more than once; it ends
            // only if no word equals its own key.
            for (std::size_t at; (at = xml.find(">" + key + "<")) != std::string::npos;)
                xml.replace(at + 1, key.size(), words[i]);
        }
        // Each language gets its own application, so no widget or focus carries over. The capture
        // starts before the templates load, so that their warnings count as well.
        TestApplication app;
        LogCapture log;
        Object* const root = app.stage().Instantiate(*app.templates().Load("Prefabs/UI/Root"));
        // The window is read from text rather than from a file. The instance is called
        // "Window(Clone)", which the tap below relies on.
        Object* const shown = app.stage().Instantiate(*app.templates().Read(xml, "window"), root);
        shown->GetInChildren<ZorvikTabButtons>()->SelectTab("tab1");
        app.Step(3);
        app.SavePicture("widgets_" + language);
        // The tap has to come first, as it gives the field the focus that typing needs.
        app.Tap("Window(Clone)/input");
        // The hint is typed twice to get a longer text, and a syllable still being composed
        // follows, so the second picture shows finished and unfinished input together.
        app.Type(words[5] + " " + words[5]);
        app.input().PushComposition("한", 1);
        app.Step();
        app.SavePicture("typing_" + language);
        // Checked last, so that it covers loading, drawing and typing.
        EXPECT_THAT(log.lines(), testing::IsEmpty());
    }
}
