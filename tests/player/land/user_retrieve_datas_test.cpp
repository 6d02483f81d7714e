/*
 * Follows the notice about goods that were handed out by mistake and taken back, from the reply to
 * the popup. The text is made only if the same reply also brings a record of what is owed, and it
 * lasts until the next reply or until it has been shown.
 */
#include "player/land/user_retrieve_datas.h"

#include <gtest/gtest.h>

#include "core/resource_manager.h"
#include "support/known_player.h"
#include "ui/popups/panel_popup_2buttons.h"

TEST(UserRetrieveDatas, TellThePlayerWhatWasTakenBack) {
    KnownPlayer player{{"Items", "id:int\tname:text\n30\t콩\n"}};
    UserRetrieveDatas& datas = *player.mine.userRetrieveDatas;
    const std::string notice = R"("needRetrieveDatas":{"items":[{"id":30,"amount":5,"delta":2}],
                                                       "goods":[{"id":1,"amount":9,"delta":1}]})";
    player.Take("{" + notice + "}");
    EXPECT_EQ(datas.alertMsg, "") << "the notice changes nothing";
    // Ends with a comma because it is always put in front of the notice.
    const std::string owed = R"("retrieveDatas":{"upserted":[{"srl":1,"json_data":{"items":[{"id":30}]}}]},)";
    player.Take("{" + owed + notice + "}");
    EXPECT_EQ(datas.alertMsg, "남은 오지급 군량 : 9(-1)\n남은 오지급 콩 : 5(-2)");
    EXPECT_TRUE(datas.HaveRetrieveItem(30));
    // A record without json_data keeps its items, but a reply without a notice clears the text.
    player.Take(R"({"retrieveDatas":{"upserted":[{"srl":1}]}})");
    EXPECT_TRUE(datas.HaveRetrieveItem(30));
    EXPECT_EQ(datas.alertMsg, "");

    // The popup needs the resources and a UI root, so both are made before the callback is set.
    ResourceManager::instance();
    player.app.MakeUIRoot();
    player.mine.SetRetrieveDatasCallback();
    // Setting the callback again must replace the first one; otherwise the reply would open two
    // popups.
    player.mine.SetRetrieveDatasCallback();
    player.Take("{" + owed + notice + "}");
    ASSERT_EQ(player.app.stage().FindComponents<PanelPopup2Buttons>().size(), 1u)
        << "the question is shown once";
    EXPECT_EQ(player.app.stage()
                  .FindComponent<PanelPopup2Buttons>()
                  ->Part("Center text_2line")
                  ->Get<engine::Label>()
                  ->text(),
              "오지급된 상품이 있어 회수되었습니다.\n남은 오지급 군량 : 9(-1)\n남은 오지급 콩 : 5(-2)");
    EXPECT_EQ(datas.alertMsg, "");
}
