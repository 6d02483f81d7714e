// Posts of players about heroes and treasures: "bulletins" of the world, one of each player for each board.
// "helpful" and "nothelpful" are the players who have voted.
#include "data/item_kinds.h"
#include "data/tables/items.h"
#include "data/tables/passives.h"
#include "data/tables/runes.h"
#include "data/tables/units.h"
#include "server/call.h"

namespace {

ServerRecords& Posts(Call& call) { return call.world.common()["bulletins"]; }
// A list that is absent or no array counts as no votes, so a post without votes sorts as 0 helpful
// ones.
int VotesOf(const json::object& post, const char* kind) {
    const json::value* const votes = post.if_contains(kind);
    return votes && votes->is_array() ? static_cast<int>(votes->get_array().size()) : 0;
}
// Looks through both lists, so a player has one vote on a post, whichever way it went.
bool HasVoted(const json::object& post, std::uint64_t uid) {
    return std::ranges::any_of(
        std::initializer_list<const char*>{"helpfulBy", "nothelpfulBy"}, [&](const char* kind) {
            const json::value* const votes = post.if_contains(kind);
            return votes && std::ranges::any_of(votes->get_array(), [&](const json::value& vote) {
                       return vote.to_number<std::uint64_t>() == uid;
                   });
        });
}

// Works on a copy, so the stored post keeps its voters. Clients get the two counts in place of the
// ids of those who voted.
json::object Told(const json::object& post) {
    json::object told = post;
    told["helpfulCount"] = VotesOf(post, "helpfulBy");
    told["nothelpfulCount"] = VotesOf(post, "nothelpfulBy");
    told.erase("helpfulBy");
    told.erase("nothelpfulBy");
    return told;
}

void GetList(Call& call) {
    constexpr int postsOnAPage = 10;
    const int id = call.arguments.Get("data_id", 0), kind = call.arguments.Get("data_type", 0),
              page = std::max(call.arguments.Get("page", 1), 1);
    // These point at the stored posts themselves, so no post may be added or removed before the
    // page has been built from them.
    std::vector<const json::object*> posts;
    json::object info{{"id", id}};
    int stars = 0, count = 0;
    for (const auto& [srl, post] : Posts(call)) {
        // A board is the pair of id and type: the same number as a hero and as a treasure makes
        // two different boards.
        if (Number(post, "id") != id || Number(post, "data_type") != kind) continue;
        stars += Number(post, "star");
        ++count;
        // A post without a comment still counts in the average, but isn't listed.
        if (!JsonObject(post).Get("comment", "").empty()) posts.push_back(&post);
        // The player's own post goes into the info even if it has no comment or lies on another
        // page.
        if (IdOf(post, "user_id") != call.player.uid) continue;
        info["mySrl"] = srl;
        info["myStar"] = post.at("star");
        info["myComment"] = post.at("comment");
        info["myHelpful"] = VotesOf(post, "helpfulBy");
        info["myNotHelpful"] = VotesOf(post, "nothelpfulBy");
    }
    // The average is told in hundredths, as a whole number: stars 5, 4 and 4 give 13 * 100 / 3 =
    // 433. A board without posts gives 0 and avoids dividing by zero.
    info["star"] = count > 0 ? stars * 100 / count : 0;
    const bool byDate = call.arguments.Get("order_type", 0) == 1;
    // Newest first, or those with the most helpful votes first. The sort is stable, so posts that
    // tie stay in the order of the records and don't jump between pages.
    std::ranges::stable_sort(posts, [&](const json::object* one, const json::object* other) {
        return byDate ? JsonObject(*one).Get("upd_date", "") > JsonObject(*other).Get("upd_date", "")
                      : VotesOf(*one, "helpfulBy") > VotesOf(*other, "helpfulBy");
    });
    json::array list, voted;
    // Pages count from 1: page 2 shows the posts with index 10 to 19. A page past the end gives an
    // empty list.
    for (std::size_t i = static_cast<std::size_t>((page - 1) * postsOnAPage);
         i < posts.size() && i < static_cast<std::size_t>(page * postsOnAPage); ++i) {
        list.push_back(Told(*posts[i]));
        // Covers just the posts on this page, not the other posts that the player has voted on.
        if (HasVoted(*posts[i], call.player.uid)) voted.push_back(posts[i]->at("srl"));
    }
    call.reply["bulletinBoardInfo"] = std::move(info);
    call.reply["bulletinBoardList"] = std::move(list);
    call.reply["builetinVoteBoardSrls"] = std::move(voted);
}

// Writing again changes the player's post on that board instead of adding another. With "delete"
// the post goes.
void WritePost(Call& call) {
    constexpr std::size_t longest = 400;
    const int id = call.arguments.Get("data_id", 0), kind = call.arguments.Get("data_type", 0),
              star = call.arguments.Get("star", 0);
    const std::string comment = call.arguments.Get("comment", "");
    // Type 1 is a board about a hero, type 2 one about an item; other types are refused, as are
    // ids without a row.
    Require(kind == 1 ? Rows<Unit>()[id] != nullptr : kind == 2 && Rows<Item>()[id] != nullptr,
            "no such board");
    // The length is in bytes, and a Hangul syllable takes three in UTF-8, so 400 holds 133 of
    // them. An empty comment passes. Requests to delete go through these checks too and need a
    // valid star.
    Require(star >= 1 && star <= 5 && comment.size() <= longest, "Invalid params");
    ServerRecords& posts = Posts(call);
    json::object* own = nullptr;
    for (const auto& [srl, post] : posts)
        if (Number(post, "id") == id && Number(post, "data_type") == kind &&
            IdOf(post, "user_id") == call.player.uid) {
            // Returns at once, because the loop must not go on from a record that has just been
            // removed.
            if (call.arguments.Get("delete", false)) return posts.Remove(srl);
            own = &posts.Change(srl);
            break;
        }
    // The lines below run for a changed post as well. They empty both lists of votes, so votes for
    // the old text don't count for the new one, and the same players can vote again.
    if (!own) own = &posts.Add({{"id", id}, {"data_type", kind}});
    (*own)["user_id"] = call.player.uid;
    (*own)["nation_name"] = NationNameOf(call.player);
    (*own)["rank"] = LordLevel(call.player);
    (*own)["comment"] = comment;
    (*own)["star"] = star;
    (*own)["upd_date"] = DateOf(call.world.Now());
    (*own)["helpfulBy"] = json::array();
    (*own)["nothelpfulBy"] = json::array();
}

void Vote(Call& call) {
    const auto srl = call.arguments.Get("boardSrl", std::uint64_t{0});
    const json::object* const post = Posts(call).Find(srl);
    Require(post && IdOf(*post, "user_id") != call.player.uid, "no such post");
    // A second vote isn't thrown as a refusal: the packet carries the error, and the vote from
    // before stays as it was.
    if (HasVoted(*post, call.player.uid)) {
        call.packet["success"] = false;
        call.packet["errorType"] = "already data";
        return;
    }
    // Values other than 1, a missing one included, count as not helpful.
    const char* const kind = call.arguments.Get("helpful", 0) == 1 ? "helpfulBy" : "nothelpfulBy";
    json::value& votes = Posts(call).Change(srl)[kind];
    // Indexing creates the member as null if the post doesn't have it yet, so it is made an array
    // before the vote goes in.
    if (!votes.is_array()) votes = json::array();
    votes.get_array().push_back(call.player.uid);
}

// The statistics count all players who have the hero.
void GetStatistics(Call& call) {
    const int unitId = call.arguments.Get("unit_id", 0);
    Require(Rows<Unit>()[unitId], "no such unit");
    std::map<int, std::map<int, int>> treasures;  // by place and item
    std::map<int, int> passives, runeSets;
    int owners = 0, mostPromoted = 0;
    std::array<int, 5> trained{};
    for (auto& [uid, holder] : call.world.holders()) {
        const json::object* const unit = holder["units"].First("unit_id", unitId);
        // The holder with uid 0 isn't counted as a player.
        if (uid == 0 || !unit) continue;
        ++owners;
        mostPromoted += Number(*unit, "job_level") >= 5;
        constexpr const char* trainings[] = {"delta_str", "delta_wis", "delta_cha", "delta_dex",
                                             "delta_luck"};
        // These are sums for now; they become averages once all owners are counted.
        for (std::size_t i = 0; i < trained.size(); ++i) trained[i] += Number(*unit, trainings[i]);
        for (const char* const place : {"weapon_tr", "armor_tr", "kit_tr"}) {
            const json::object* const worn = holder["items"].Find(IdOf(*unit, place));
            const Item* const row = worn ? Rows<Item>()[Number(*worn, "item_id")] : nullptr;
            // Counted under the slot in the item's row, not under the place where the hero wears
            // it. Places that are empty or whose item has no row add nothing.
            if (row) ++treasures[row->slot][row->id];
        }
        // Counts pages, not players: somebody with two pages for this hero that both complete a
        // set adds 2.
        for (const auto& [srl, page] : holder["runeSlots"]) {
            int runes[4];
            for (int i = 0; i < 4; ++i) runes[i] = Number(page, "slot_" + std::to_string(i + 1));
            const RuneSet* const set =
                Number(page, "unit_id") == unitId ? PermanentDataUtil::GetCompleteRuneSet(runes) : nullptr;
            if (set) ++runeSets[set->id];
        }
    }
    // Whole division drops the rest: 10 points among 3 owners give 3. The max keeps the divisor
    // above zero when nobody has the hero.
    for (int& each : trained) each /= std::max(1, owners);  // the average
    // Comes from the hero's row and not from the players, so the counts tell how often a passive
    // is in that list.
    if (const UnitPassive* const learnt = Rows<UnitPassive>()[unitId])
        for (const int list : learnt->listId) ++passives[list];
    const auto told = [](const std::map<int, int>& counts) {
        std::vector<std::pair<int, int>> sorted(counts.begin(), counts.end());
        // Highest count first. The map hands over ids in rising order and the sort is stable, so
        // {3: 2, 5: 7, 9: 2} becomes 5, 3, 9.
        std::ranges::stable_sort(sorted, std::greater(), &std::pair<int, int>::second);
        json::array list;
        for (const auto& [id, count] : sorted) list.push_back({{"id", id}, {"count", count}});
        return list;
    };
    json::array places;
    for (const auto& [slot, counts] : treasures)
        places.push_back({{"itemSlot", slot}, {"usedCounts", told(counts)}});
    call.reply["unitStatistics"] = {
        {"maxJobLvCount", mostPromoted},
        {"itemSlotCount", std::move(places)},
        {"passiveCount", told(passives)},
        {"runeSetCount", told(runeSets)},
        {"trainCount", owners > 0 ? json::array(trained.begin(), trained.end()) : json::array()}};
}

const Serves bulletins({{"/bulletin/getBoradList", GetList},
                        {"/bulletin/writeBorad", WritePost},
                        {"/bulletin/writeHelpful", Vote},
                        {"/unit/getStatistics", GetStatistics}});

}  // namespace
