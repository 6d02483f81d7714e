// The boards of guilds. "guildPosts" are what members have written; a notice has its "notice_date", and
// "recommenders" are the members who like the post. "guildReplies" are the answers.
#include "server/guild/guild.h"

using EnumData::GuildPermission;

namespace {

ServerRecords& Posts(World& world) { return world.common()["guildPosts"]; }
ServerRecords& Replies(World& world) { return world.common()["guildReplies"]; }

bool IsNotice(const json::object& post) { return post.contains("notice_date"); }

// The post that the request names; it must belong to the player's own guild.
json::object& Post(Call& call, const char* argument = "guildBoardSrl") {
    // Find only reads, so the writable reference from Change is handed out after the post is known
    // to exist and to belong to the player's guild. A request without the argument looks for srl
    // 0.
    const std::uint64_t guildId = OwnGuild(call);
    const auto srl = call.arguments.Get(argument, std::uint64_t{0});
    const json::object* const post = Posts(call.world).Find(srl);
    Require(post && IdOf(*post, "guild_id") == guildId, "no such post");
    return Posts(call.world).Change(srl);
}
// The limit is counted in bytes: a UTF-8 character takes at most four, so a title of 42 characters
// always fits into the 168 bytes allowed. Text in shorter characters may run longer than
// `letters`.
std::string Written(const Call& call, const char* argument, std::size_t letters) {
    std::string text = call.arguments.Get(argument, "");
    Require(!text.empty() && text.size() <= 4 * letters, "Invalid params");
    return text;
}
// New posts and new answers draw on the same "posts" allowance of a player; editing, deleting and
// liking don't.
void RequirePause(Call& call) { call.world.RequireRate(call.player.uid, "posts", 10, 60); }
// A missing type reads as 0 and is refused here, because a stored post needs a kind of its own.
// Only GetPosts accepts 0, where it means all kinds.
int KindOf(const Call& call) {
    const int kind = call.arguments.Get("type", 0);
    Require(kind >= 1 && kind <= 3, "Invalid params");
    return kind;
}
// Scans the answers of all guilds and returns copies in record order. WriteReply and GetReplies
// take the front for the oldest, and RemovePost can delete records while it walks the result.
json::array RepliesTo(World& world, std::uint64_t post) {
    json::array replies;
    for (const auto& [srl, reply] : Replies(world))
        if (IdOf(reply, "guild_board_srl") == post) replies.push_back(reply);
    return replies;
}
// The notices of a guild, the oldest first.
std::vector<std::uint64_t> NoticesOf(World& world, std::uint64_t guildId) {
    // Pairs sort by the date's text first, and the srl decides between equal dates. SetNotice
    // relies on the front being the oldest.
    std::vector<std::pair<std::string, std::uint64_t>> notices;
    for (const auto& [srl, post] : Posts(world))
        if (IsNotice(post) && IdOf(post, "guild_id") == guildId)
            notices.emplace_back(JsonObject(post).Get("notice_date", ""), srl);
    std::ranges::sort(notices);
    std::vector<std::uint64_t> srls;
    for (const auto& [date, srl] : notices) srls.push_back(srl);
    return srls;
}

// Works on a copy, so the record keeps the fields erased here. Clients get the number of likes
// instead of who gave them; a post that nobody has liked yet may have no array and counts 0.
json::object Told(json::object post) {
    post["recommend_count"] = post["recommenders"].is_array() ? post["recommenders"].as_array().size() : 0;
    post.erase("recommenders");
    post.erase("notice_date");
    return post;
}

void GetPosts(Call& call) {
    constexpr int pageLength = 20;
    const std::uint64_t guildId = OwnGuild(call);
    const int kind = call.arguments.Get("type", 0);
    const int page = call.arguments.Get("page", 0);
    Require(page >= 0, "Invalid params");
    // These srls cover the notices of all kinds, oldest first, even when the list below is
    // narrowed to one kind.
    const std::vector<std::uint64_t> notices = NoticesOf(call.world, guildId);
    json::array first, others;
    // Walks the records backwards, so that both lists begin with the newest post.
    for (auto each = Posts(call.world).end(); each != Posts(call.world).begin();) {
        const json::object& post = (--each)->second;
        if (IdOf(post, "guild_id") != guildId || (kind != 0 && NumberOf(post, "type") != kind)) continue;
        (IsNotice(post) ? first : others).push_back(Told(post));
    }
    // Pages count from 0 here, unlike those of GetReplies. Notices come on top of page 0 and don't
    // use up its 20 places: with 3 notices and 45 other posts, page 0 has 23 entries, page 1 has
    // 20 and page 2 has 5.
    json::array list = page == 0 ? std::move(first) : json::array();
    for (std::size_t i = static_cast<std::size_t>(page) * pageLength;
         i < others.size() && i < static_cast<std::size_t>(page + 1) * pageLength; ++i)
        list.push_back(others[i]);
    call.reply["noticeSrls"] = json::value_from(notices);
    call.reply["guildBoardList"] = std::move(list);
}

// The answers go first, as they are found only by the srl of their post; left behind, they would
// belong to nothing.
void RemovePost(World& world, std::uint64_t post) {
    for (const json::value& reply : RepliesTo(world, post))
        Replies(world).Remove(IdOf(reply.as_object(), "srl"));
    Posts(world).Remove(post);
}
// The board keeps the notices and the latest posts of each guild.
void ForgetOldPosts(World& world, std::uint64_t guildId) {
    constexpr std::size_t most = 200;
    // The srls are gathered before anything is removed, because RemovePost changes the records
    // that this loop walks.
    std::vector<std::uint64_t> posts;
    for (const auto& [srl, post] : Posts(world))
        if (IdOf(post, "guild_id") == guildId && !IsNotice(post)) posts.push_back(srl);
    // Removes from the front, the oldest end. With 203 posts, i + 200 < 203 holds for 0, 1 and 2,
    // so three go. Adding to i instead of subtracting from the unsigned size keeps the loop empty
    // when there are fewer than 200.
    for (std::size_t i = 0; i + most < posts.size(); ++i) RemovePost(world, posts[i]);
}

void Write(Call& call) {
    const std::uint64_t guildId = OwnGuild(call);
    RequirePause(call);
    // The kind and the texts are checked while the object is built, before Add runs, so a refused
    // request stores no post.
    Posts(call.world)
        .Add({{"guild_id", guildId},
              {"user_id", call.player.uid},
              {"type", KindOf(call)},
              {"title", Written(call, "title", 42)},
              {"content", Written(call, "content", 1002)},
              {"reply_count", 0},
              {"upd_date", DateOf(call.world.Now())},
              {"reg_date", DateOf(call.world.Now())}});
    // Comes after Add, so that the new post counts among the 200 kept.
    ForgetOldPosts(call.world, guildId);
}
void Update(Call& call) {
    json::object& post = Post(call, "srl");
    // Only the writer may change the text. The right to manage the board lets others delete a
    // post, but not rewrite it.
    Require(IdOf(post, "user_id") == call.player.uid, "guild_err_no_permission");
    post["type"] = KindOf(call);
    post["title"] = Written(call, "title", 42);
    post["content"] = Written(call, "content", 1002);
    post["upd_date"] = DateOf(call.world.Now());
}
void Delete(Call& call) {
    const json::object& post = Post(call);
    if (IdOf(post, "user_id") != call.player.uid) RequireRight(call, GuildPermission::ManageBoard);
    RemovePost(call.world, IdOf(post, "srl"));
}

// The oldest notice makes room for a fourth one.
void SetNotice(Call& call) {
    const std::uint64_t guildId = RequireRight(call, GuildPermission::ManageBoard);
    json::object& post = Post(call);
    // The post loses its own date before notices are counted. Setting one of three notices again
    // thus finds only two others, pushes none out, and makes the post the newest notice. It is
    // also all that is needed to withdraw a notice.
    post.erase("notice_date");
    if (!call.arguments.Get("isNotice", false)) return;
    // The notice pushed out stays on the board as an ordinary post, and from then on falls under
    // the limit of ForgetOldPosts.
    if (const auto notices = NoticesOf(call.world, guildId); notices.size() >= 3)
        Posts(call.world).Change(notices.front()).erase("notice_date");
    post["notice_date"] = DateOf(call.world.Now());
}

// Write stores no "recommenders", so the array is made at first use. The reference points into the
// post itself, which is how Recommend's changes get stored.
json::array& RecommendersOf(json::object& post) {
    json::value& recommenders = post["recommenders"];
    return recommenders.is_array() ? recommenders.as_array() : recommenders.emplace_array();
}
void GetRecommend(Call& call) {
    call.reply["recommended"] =
        std::ranges::count(RecommendersOf(Post(call)), json::value(call.player.uid)) > 0;
}
void Recommend(Call& call) {
    json::array& recommenders = RecommendersOf(Post(call));
    const bool likes = call.arguments.Get("recommend", false);
    // The player's entry is taken out first in either case and put back only for a like. Liking
    // twice therefore counts once, and withdrawing a like that was never given changes nothing.
    const auto own = std::ranges::find(recommenders, json::value(call.player.uid));
    if (own != recommenders.end()) recommenders.erase(own);
    if (likes) recommenders.push_back(call.player.uid);
    call.reply["recommended"] = likes;
    call.reply["recommendCount"] = recommenders.size();
}

// ---- Answers

void GetReplies(Call& call) {
    constexpr int pageLength = 20;
    const json::array replies = RepliesTo(call.world, IdOf(Post(call), "srl"));
    const int count = static_cast<int>(replies.size());
    // At least one page, so that the clamp below has a valid range when there are no answers. For
    // 45 answers, (45 + 19) / 20 gives 3 pages.
    const int last = std::max((count + pageLength - 1) / pageLength, 1);
    const int page = std::clamp(call.arguments.Get("page", 1), 1, last);
    json::array list;  // the newest post first
    // Counts down from the end of a list that has the oldest first. Of 45 answers, page 1 tells
    // indices 44 to 25 and page 3 tells 4 to 0; with none, i starts at -1 and the loop doesn't
    // run.
    for (int i = count - 1 - (page - 1) * pageLength; i >= std::max(count - page * pageLength, 0); --i)
        list.push_back(replies[static_cast<std::size_t>(i)]);
    call.reply["page"] = page;
    call.reply["totalCount"] = count;
    call.reply["replyList"] = std::move(list);
}
void WriteReply(Call& call) {
    json::object& post = Post(call);
    const std::uint64_t srl = IdOf(post, "srl");
    RequirePause(call);
    Replies(call.world)
        .Add({{"guild_board_srl", srl},
              {"user_id", call.player.uid},
              {"content", Written(call, "content", 202)},
              {"upd_date", DateOf(call.world.Now())},
              {"reg_date", DateOf(call.world.Now())}});
    constexpr std::size_t most = 50;  // then the oldest makes room
    // Each call adds one answer, so removing one is enough to get from 51 back to 50.
    if (const json::array replies = RepliesTo(call.world, srl); replies.size() > most)
        Replies(call.world).Remove(IdOf(replies.front().as_object(), "srl"));
    // Counted anew instead of raised by one, since the removal above may have kept the number at
    // 50.
    post["reply_count"] = RepliesTo(call.world, srl).size();
    call.packet["replyCount"] = post["reply_count"];
}
void DeleteReply(Call& call) {
    json::object& post = Post(call);
    const auto srl = call.arguments.Get("replySrl", std::uint64_t{0});
    const json::object* const reply = Replies(call.world).Find(srl);
    // Post has checked the guild of the post only. Tying the answer to that post keeps a player
    // from naming an answer on another guild's board.
    Require(reply && IdOf(*reply, "guild_board_srl") == IdOf(post, "srl"), "no such reply");
    if (IdOf(*reply, "user_id") != call.player.uid) RequireRight(call, GuildPermission::ManageBoard);
    Replies(call.world).Remove(srl);
    post["reply_count"] = RepliesTo(call.world, IdOf(post, "srl")).size();
}

// Ties the request paths to the handlers above, which nothing else here calls.
const Serves board({{"/guild/board/get", GetPosts},
                    {"/guild/board/write", Write},
                    {"/guild/board/update", Update},
                    {"/guild/board/delete", Delete},
                    {"/guild/board/setNotice", SetNotice},
                    {"/guild/board/getRecommend", GetRecommend},
                    {"/guild/board/recommend", Recommend},
                    {"/guild/board/getReply", GetReplies},
                    {"/guild/board/writeReply", WriteReply},
                    {"/guild/board/deleteReply", DeleteReply}});

}  // namespace

void SettleBoard(World& world, std::uint64_t guildId, const std::vector<std::uint64_t>& members) {
    constexpr struct {
        int kind;
        const char *title, *content, *answer;
    } written[] = {{1, "반갑습니다", "새로 왔습니다. 잘 부탁드려요!", "1"},
                   {2, "자원 모으는 법",
                    "매일 성에 들러 세금을 거두고, 창고가 차기 전에 쓰세요.\n"
                    "금광 지역은 방어덱을 꼭 두시고요.",
                    "좋은 정보 고맙습니다."},
                   {3, "이번 주 연합전", "토요일 저녁에 모입니다. 병력은 미리 채워 두세요.", "11_12"}};
    const DateTime begin = world.Now() - TimeSpan::FromDays(9);
    // Member i writes and member i + 1 answers, so each post needs one member more than its index:
    // three members give two posts, and a single one gives none.
    for (std::size_t i = 0; i < std::size(written) && i + 1 < members.size(); ++i) {
        // The posts date from 9, 6 and 3 days ago, added oldest first, so that record order agrees
        // with the dates as in the rest of the board.
        const std::string date = DateOf(begin + TimeSpan::FromDays(static_cast<double>(3 * i)));
        json::object post{{"guild_id", guildId},
                          {"user_id", members[i]},
                          {"type", written[i].kind},
                          {"title", written[i].title},
                          {"content", written[i].content},
                          {"reply_count", 1},
                          {"upd_date", date},
                          {"reg_date", date}};
        // The third post becomes the notice, which takes a guild of at least four members.
        if (i == 2) post["notice_date"] = date;
        // The key links the answer to its post; "reply_count" above already counts this one
        // answer.
        const std::uint64_t srl = Posts(world).KeyOf(Posts(world).Add(std::move(post)));
        Replies(world).Add({{"guild_board_srl", srl},
                            {"user_id", members[i + 1]},
                            {"content", written[i].answer},
                            {"upd_date", date},
                            {"reg_date", date}});
    }
}
