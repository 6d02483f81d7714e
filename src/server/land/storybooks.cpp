// The shop of storybooks on the local game server.
#include "core/enums/missions.h"
#include "data/tables/story.h"
#include "server/goods.h"
#include "server/land/missions.h"

namespace {

// Sends the whole table to everyone. Which books the player owns is not part of this reply.
void TellStorybooks(Call& call) {
    json::array books;
    for (const Storybook& book : Rows<Storybook>())
        books.push_back({{"id", book.id},
                         {"country", book.country},
                         {"classicCountry", book.classicCountry},
                         {"language", book.language}});
    call.reply["storybooks"] = std::move(books);
}

// A storybook is finished when one of the scenarios before its endings was won.
bool HasFinished(Holder& player, int storybookId) {
    return std::ranges::any_of(Rows<Scenario>(), [&](const Scenario& scenario) {
        // The player's record is null for a scenario that was never opened, so it is tested before
        // the victories are counted.
        const json::object* const played = player["scenarios"].Find(static_cast<std::uint64_t>(scenario.id));
        return scenario.StorybookId == storybookId && played && NumberOf(*played, "victorycnt") > 0 &&
               std::ranges::any_of(scenario.nextScenario, [](int next) {
                   // One ending among the successors is enough: with nextScenario {7, 9}, it
                   // counts if only 9 is an ending. An id without a row is passed over.
                   const Scenario* const row = Rows<Scenario>()[next];
                   return row && row->scenarioKind == ToInt(EnumData::ScenarioKind::Ending);
               });
    });
}

void PurchaseStorybook(Call& call) {
    const int id = call.arguments.Get("storybookId", 0);
    const Storybook* const book = Rows<Storybook>()[id];
    Require(book, "no such storybook");
    ServerRecords& owned = call.player["storybooks"];
    Require(!owned.Find(static_cast<std::uint64_t>(id)), "already purchased");
    // A preStorybook of 0 means that the book has no predecessor.
    Require(book->preStorybook == 0 || HasFinished(call.player, book->preStorybook),
            "another one comes first");
    for (const int unitId : book->needUnit)
        Require(call.player["units"].First("unit_id", unitId), "a hero is missing");
    // Payment comes after every check, and the book is recorded only after payment.
    Pay(call.player, EnumData::GoodsType{book->goodsType}, book->price);
    owned.ChangeOrAdd(static_cast<std::uint64_t>(id));
    // Must follow the line that records the book, because OpenStorybooks looks for scenarios of
    // the books already owned.
    OpenStorybooks(call.player);
    call.reply["purchased"] = true;
}

const Serves storybooks({{"/storybook/getStorybookData", TellStorybooks},
                         {"/storybook/purchaseStorybook", PurchaseStorybook}});

}  // namespace

// Gives the player a record for each scenario in chart row 1 of the owned books. It can be called
// again at any time, as scenarios that already have a record are left alone with their progress.
void OpenStorybooks(Holder& player) {
    for (const Scenario& scenario : Rows<Scenario>()) {
        const auto id = static_cast<std::uint64_t>(scenario.id);
        if (scenario.chartRow == 1 && !player["scenarios"].Find(id) &&
            player["storybooks"].Find(static_cast<std::uint64_t>(scenario.StorybookId)))
            player["scenarios"].ChangeOrAdd(id);
    }
}
