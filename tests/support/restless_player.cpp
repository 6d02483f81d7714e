#include "support/restless_player.h"

#include <algorithm>
#include <cmath>
#include <sstream>
#include <thread>

#include "battle/popup_game_pause.h"
#include "battle/time_controller.h"
#include "core/battle/random_generater.h"
#include "core/battle/running_match.h"
#include "core/clock.h"
#include "core/loaded_scene_check_util.h"
#include "core/restart.h"
#include "core/zorvik_load_indicator.h"
#include "engine/background.h"
#include "engine/device/collider.h"
#include "engine/drawing/camera.h"
#include "engine/widgets/button.h"
#include "engine/widgets/label.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/sprite.h"
#include "engine/widgets/text_input.h"
#include "engine/widgets/ui_root.h"
#include "net/http_request.h"
#include "player/my_user_data.h"
#include "pvp/competition/popup_match_making.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "server/contests/matches.h"
#include "server/game_server.h"
#include "server/guild/guild.h"
#include "support/battle_player.h"
#include "support/inspection.h"
#include "support/known_data.h"
#include "support/second_client.h"
#include "support/sight.h"
#include "ui/input_state.h"
#include "ui/network_indicator.h"
#include "ui/popups/firm_question.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/zorvik_ui_modal_popup.h"

using namespace engine;
using namespace sight;

namespace {

constexpr int patience = 150;  // deeds after which a person gives up on a screen that stays

// What is refused without a word, as it should be: the client asks these by itself.
constexpr std::string_view silentQuestions[] = {"/offer/useOffer", "/guild/request_mission_reward"};

// Pictures, empty places and one's own words may lead nowhere further, figures turn and strike without a
// trace, an amount at its limit stays, and a dimmed button answers with a sound. The number of a hero or
// place is left out.
// clang-format off
constexpr std::string_view mayLeadNowhere[] = {
    "/iconFrame", "/face", "/Skill/Frame", "/StickerListItem", "/inst_LordEffect", "/inst_MayorEffect",
    "/Passive/Slot", "Profile_01/Plate", "Profile_01/Back", "ArenaSynergyInfo/Top/Type", "/ChatListItem",
    "Chat/Send", "/CloseCollider", "/BtnDim", "/BtnAutoAssign", "Figure/Left", "Figure/Right",
    "Hall/Heroes/Hero_", "/Goods/Soul", "/Goods/Stele", "/Opponents/NormalUnit", "CompetitionBan/Own/NormalUnit",
    "Coupon/BtnConfirm", "/Minus", "/Plus", "_minus", "_plus"};
// clang-format on
bool MayLeadNowhere(std::string_view path) {
    path = path.substr(0, path.find_last_not_of("0123456789") + 1);
    return std::ranges::any_of(mayLeadNowhere, [=](auto end) { return path.ends_with(end); });
}

// What leads on into the modes, through their battles and to the rewards. Battles lie so many taps away that
// nobody would come there by chance.
// clang-format off
constexpr std::string_view waysOnward[] = {
    // from the map
    "/Btn_Battle", "/Btn_Guild", "/Btn_Instance", "/BtnArena", "/BtnBattlefield", "/BtnCompetition", "/BtnRaid",
    "/BtnSeige", "/BtnSham", "/BtnThousandBattle", "/BtnWar", "/BtnWorldBoss", "/BtnGuildSiege", "/BtnGuildWar",
    "/BtnGuildWarPrepare", "/BtnEnter", "BottomBtn/BtnRecon", "/BtnBattleFieldRecon", "/BtnBattleFieldDefense",
    // in the lobbies
    "/BtnPay", "/BtnBattle", "/Battle", "/GoBattle", "/Match", "/Deck", "/EditDeck", "/Open", "/Enter", "/BtnGo",
    "/BtnStart", "/BtnBarracks", "/BtnAuto", "/BtnSave", "/Act", "/Join", "/Create", "/SiegePlace", "/BtnConfirm",
    "/Confirm",
    // before and after a battle
    "/BtnAttack", "/BtnDefense", "/BtnDefenceSetting", "/BtnAutoAssign", "/BtnGoBattle", "/BtnSupply", "/Receive"};
// clang-format on
bool LeadsOnward(std::string_view path) {
    return std::ranges::any_of(waysOnward, [=](auto end) { return path.ends_with(end); });
}

// Whoever taps once more what is chosen already gets nothing new.
bool IsChosen(const Object& object) {
    const auto* const tabs = object.GetInParents<ZorvikTabButtons>();
    if (tabs && tabs->selected() && &tabs->selected()->object() == &object) return true;
    const auto* const picture = object.Get<Sprite>();
    if (picture && picture->sprite().ends_with("_s")) return true;
    return std::ranges::any_of(std::array{"Select", "select", "Selected", "Num"}, [&](const char* name) {
        const Object* const mark = object.Find(name);
        return mark && mark->IsActive();
    });
}

// What is closed is grey, or lies under a veil, its own or that of its row.
bool IsClosed(const Object& object) {
    const auto* const button = object.Get<Button>();
    if (button && !button->IsEnabled()) return true;
    const Object* const veils[] = {object.Find("Dim"),
                                   object.parent() ? object.parent()->Find("Dim") : nullptr};
    return std::ranges::any_of(veils, [](const Object* veil) { return veil && veil->IsActive(); });
}

// A lost line is asked about at any time, also while scenes change.
bool IsAskedToRetry(const Stage& stage) { return stage.FindComponent<FirmQuestion>() != nullptr; }

// What the popup says whose button is tapped.
std::string QuestionAt(const Stage& stage) {
    const auto* const popup = stage.FindComponent<PanelPopup2Buttons>();
    std::string texts;
    if (popup)
        for (const Label* const label : popup->object().GetAllInChildren<Label>())
            texts += label->text() + ' ';
    std::ranges::replace(texts, '\n', ' ');
    return texts;
}

bool IsInBattle() { return LoadedSceneCheckUtil::isBattleState(); }
// Nothing that is seen pauses the battle, so no tap lets it go on.
bool IsPausedByNobody(const Stage& stage) {
    const auto* const pause = stage.FindComponent<PopupGamePause>();
    return LoadedSceneCheckUtil::isBattleMap() && TimeController::hasInstance() &&
           TimeController::instance().paused() && !(pause && pause->object().IsActive()) &&
           !stage.FindComponent<ZorvikUIModalPopup>();
}
// The server has told of the player.
bool HasPlayer() {
    return HttpRequest::instance().HasSession() && MyUserData::hasInstance() && Mine().info->deserialized;
}

std::string Short(std::string text, std::size_t most = 200) {
    std::ranges::replace(text, '\n', ' ');
    return text.size() > most ? text.substr(0, most) + "…" : text;
}

}  // namespace

RestlessPlayer::RestlessPlayer(unsigned seed, const std::string& beginning)
    : m_random(seed),
      m_beginning(beginning == "ruler" ? "lord" : beginning),
      m_pictures("restless-" + std::to_string(seed) + beginning + '-'),
      m_isToRule(beginning == "ruler"),
      m_now(*DateTime::Make(2026, 1, 5, 3, 0, 0) + TimeSpan::FromDays(seed % 360)) {
    framesWait = true;
}
RestlessPlayer::~RestlessPlayer() {
    framesWait = false;
    m_app.reset();
    ::unsetenv("CLIENT_BEGINNING");
    SetUtcNow(DateTime::MinValue);
}

// ---- Time

void RestlessPlayer::Step(int frames, double seconds) {
    for (int i = 0; i < frames && !m_app->IsQuitting(); ++i) {
        m_now = m_now + TimeSpan::FromSeconds(seconds);
        SetUtcNow(m_now);
        if (m_opponent)
            std::this_thread::sleep_for(std::chrono::duration<double>(seconds));  // who can't hurry
        m_app->Step(1, seconds);
        m_app->web().WaitForAnswer(10);  // so that the server has counted what this frame has asked
    }
}

bool RestlessPlayer::IsFree() const {
    return Util::GetInputState() && !NetworkIndicator::activated() &&
           (!ZorvikLoadIndicator::instance().isLoading() || IsAskedToRetry(m_app->stage()));
}

bool RestlessPlayer::WaitUntilFree() {
    const DateTime begin = m_now;
    const auto realEnd = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    while (!IsFree() && !m_app->IsQuitting()) {
        Step(1);
        const auto* const pause = m_app->stage().FindComponent<PopupGamePause>();
        if (pause && pause->object().IsActive()) m_app->Tap(Vec2{640, 300});
        if (m_now - begin > TimeSpan::FromMinutes(1) && std::chrono::steady_clock::now() > realEnd)
            return false;
    }
    return true;
}

bool RestlessPlayer::Settle() {
    std::int64_t before = -1;
    for (int i = 0; i < 12; ++i) {
        if (!WaitUntilFree()) return false;
        Step(8);
        std::int64_t now = 0;
        for (const BoxCollider* const collider : m_app->stage().FindComponents<BoxCollider>())
            now = now * 31 + collider->object().id();
        if (now == before && IsFree()) return true;
        before = now;
    }
    return true;
}

void RestlessPlayer::Pass(double seconds) {
    m_opponent.reset();  // nobody waits that long
    const double stride = seconds > 7200 ? 60 : 5;
    for (double rest = seconds; rest > 0 && !m_app->IsQuitting(); rest -= stride) {
        if (!IsFree()) WaitUntilFree();
        Step(1, stride);
    }
    Settle();
}

// ---- Stays

void RestlessPlayer::Begin() {
    SetUtcNow(m_now);
    ::setenv("CLIENT_BEGINNING", m_beginning.c_str(), 1);  // the server asks when the account is made
    m_app = std::make_unique<TestApplication>(m_device);
    CompareWithLastStay();
    m_app->server().Visit([this](World& world) { world.random.seed(m_random()); });
    RandomGenerater::SetSeed(static_cast<int>(m_random()));
    m_app->server().onAnswer = [this](const std::string& path, const JsonObject& arguments,
                                      const json::value& reply) {
        const std::lock_guard lock(m_mutex);
        ++m_requests;
        const JsonObject answer(reply);
        if (answer.Get("success", false)) return;
        m_refusals.push_back({path, json::serialize(arguments.members()), answer.Get("errorType", "")});
    };
    m_screen.clear();
    m_app->LoadScene("Entrance");
    Step(5);
    if (!Settle()) Complain("the game doesn't begin");
}

void RestlessPlayer::End(bool isCutOff) {
    m_opponent.reset();
    // Whoever is cut off keeps what was on the disk in that moment, and nothing that the client writes at its
    // end.
    const TemporaryFolder kept;
    const auto copy =
        std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing;
    m_app->server().Visit([&](World& world) {
        Holder* const me = world.Find(m_uid);
        m_nation = me ? me->All() : json::object();
        if (isCutOff) std::filesystem::copy(m_device.path(), kept.path(), copy);
    });
    m_app.reset();
    if (!isCutOff) return;
    for (const auto& entry : std::filesystem::directory_iterator(m_device.path()))
        std::filesystem::remove_all(entry);
    std::filesystem::copy(kept.path(), m_device.path(), copy);
}

// Battle fields are open to those who hold the whole land, expeditions go to provinces that are held whole.
void RestlessPlayer::RuleTheLand() {
    m_app->server().Visit([&](World& world) {
        Holder& me = world.Of(Mine().info->uid);
        for (const auto& [id, town] : me["towns"]) me["towns"].Change(id)["owner"] = me.uid;
    });
    m_isToRule = false;
}

// Whatever the server had answered is on the disk, however the client has ended.
void RestlessPlayer::CompareWithLastStay() {
    m_app->server().Visit([&](World& world) {
        Holder* const me = world.Find(m_uid);
        const json::object now = me ? me->All() : json::object();
        for (const auto& [name, records] : m_nation)
            if (!now.contains(name) || now.at(name) != records)
                Complain(std::string(name) + " isn't as it was");
    });
}

// Matches need somebody else: MatchTwin, who fights to the end, or is gone at any moment.
void RestlessPlayer::MeetOpponent() {
    if (!meetsOthers) return;
    const bool isSearching = PopupMatchMaking::isAlive();
    if (isSearching && !m_opponent) {
        ::setenv("CLIENT_BEGINNING", "lord", 1);  // the opponent inherits the variables
        // Each is somebody else: whoever was gone in the middle of a match is barred for a while.
        ::setenv("CLIENT_MATCH_ACCOUNT", std::to_string(++m_opponentAccount).c_str(), 1);
        m_opponent = std::make_unique<SecondClient>(*m_app, "MatchTwin.*");
        ::setenv("CLIENT_BEGINNING", m_beginning.c_str(), 1);
    } else if (m_opponent) {
        bool isMatched = MultiplayManager::instance().step() != Multiplay::Step::None;
        m_app->server().Visit([&](World& world) {  // a match goes on while the client starts anew
            isMatched |= MatchServer::MatchOf(MatchServer::RoomsIn(world), m_uid) != nullptr;
        });
        if ((!isSearching && !isMatched) || Draw(100) == 0) m_opponent.reset();
    }
}

// Noted before it is done, so that Repeat can do it again.
void RestlessPlayer::Note(const std::string& deed) {
    m_lastDeeds.push_back(deed);
    m_diary << deed << std::endl;
}

void RestlessPlayer::CutOffNext(int frames) {
    m_cutAfter = frames;
    Note("cut " + std::to_string(frames));
}
void RestlessPlayer::HurryNext(const std::string& how) {
    m_haste = how;
    Note("haste " + how);
}

// The next requests don't reach the server, and after these some answers don't reach the client.
void RestlessPlayer::LoseLine(int requests, int answers) {
    Note("line " + std::to_string(requests) + ' ' + std::to_string(answers));
    m_app->server().LoseLine(m_uid, requests, answers);
}

// The player's guild does without the player, who hears of it by the next reply at best.
void RestlessPlayer::BeExpelled() {
    Note("expelled");
    m_app->server().Visit([this](World& world) { LeaveGuildForGood(world, m_uid); });
}

void RestlessPlayer::StayAway(double days) {
    Note("away " + std::to_string(days));
    m_now = m_now + TimeSpan::FromDays(days);
}

void RestlessPlayer::Stay(int deeds) {
    Begin();
    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(longestStay);
    for (int i = 0; i < deeds && std::chrono::steady_clock::now() < end; ++i) {
        if (Draw(200) == 0) {
            static constexpr double hours[] = {0.2, 1, 5, 24, 24 * 7};
            const double passed = hours[Draw(5)];
            Note("hours " + std::to_string(passed));
            Pass(passed * 3600);
        }
        if (Draw(150 / unrest) == 0) CutOffNext(Draw(40));
        if (meetsOthers && Draw((IsInBattle() ? 20 : 60) / unrest) == 0) LoseLine(Draw(5), Draw(5));
        if (meetsOthers && Draw(200 / unrest) == 0) BeExpelled();
        Sight sight = Look();
        if (!m_screens.contains(sight.name)) {
            Step(30);  // texts and windows may grow into their place
            sight = Look();
        }
        Inspect(sight);
        if (meetsOthers && !sight.deeds.empty() && Draw(20 / unrest) == 0) {
            const auto other = static_cast<std::size_t>(Draw(static_cast<int>(sight.deeds.size())));
            const int way = Draw(3);
            HurryNext(way == 0 ? "leave" : (way == 1 ? "both " : "next ") + sight.deeds[other].path);
        }
        m_stay = sight.name == m_screen ? m_stay + 1 : 0;
        m_screen = sight.name;
        const bool isStuck = m_stay == patience * (IsInBattle() ? 4 : 1);
        if (isStuck) Complain("no way out of " + sight.name);
        if (isStuck || m_app->IsQuitting() || !Do(sight, Choose(sight))) {
            End(false);
            Begin();
        }
    }
    if (isParticular && Draw(3) == 0) CompareWithNewStart();
    End(Draw(2) == 0);
}

void RestlessPlayer::Repeat(const std::string& diary) {
    Begin();
    std::istringstream lines(diary);
    for (std::string line; std::getline(lines, line);) {
        if (line.starts_with('#')) continue;
        const std::string kind = line.substr(0, line.find(' '));
        const std::string path = kind.size() < line.size() ? line.substr(kind.size() + 1) : "";
        if (kind == "away") {
            End(false);
            StayAway(std::stod(path));
            Begin();
        } else if (kind == "hours") {
            Pass(std::stod(path) * 3600);
        } else if (kind == "cut") {
            CutOffNext(std::stoi(path));
        } else if (kind == "haste") {
            HurryNext(path);
        } else if (kind == "line") {
            LoseLine(std::stoi(path), std::stoi(path.substr(path.find(' '))));
        } else if (kind == "expelled") {
            BeExpelled();
        } else if (kind == "compare") {
            CompareWithNewStart();
        } else {
            Sight sight = Look();
            const auto isIt = [&](const Deed& deed) { return deed.path == path; };
            for (int i = 0; i < 50 && !path.empty() && std::ranges::none_of(sight.deeds, isIt); ++i) {
                Step(5);
                sight = Look();
            }
            // Of several heroes the next one is chosen.
            std::ranges::stable_partition(sight.deeds, [](const Deed& deed) { return !deed.mayBeVain; });
            const auto found = std::ranges::find_if(sight.deeds, isIt);
            if (!path.empty() && found == sight.deeds.end())
                std::printf("nothing at %s in %s\n", path.c_str(), sight.name.c_str());
            else if (!Do(sight, {kind, path, path.empty() ? Vec2() : found->place}))
                break;
            if (m_app->IsQuitting()) {
                End(false);
                Begin();
            }
        }
    }
    KeepPicture(*m_app, "restless");
    End(false);
}

std::string RestlessPlayer::notes() const {
    std::ostringstream notes;
    for (const auto& [path, count] : m_done) notes << "deed\t" << count << '\t' << path << '\n';
    for (const auto& [path, screen] : m_ways) notes << "way\t" << path << '\t' << screen << '\n';
    for (const auto& [screen, interest] : m_interest)
        notes << "screen\t" << interest << '\t' << screen << '\n';
    return notes.str();
}
void RestlessPlayer::Learn(const std::string& notes) {
    std::istringstream lines(notes);
    for (std::string kind, what, where;
         std::getline(lines, kind, '\t') && std::getline(lines, what, '\t') && std::getline(lines, where);) {
        if (kind == "deed") m_done[where] = std::stoi(what);
        if (kind == "way") m_ways[what] = where;
        if (kind == "screen") m_interest[where] = std::stod(what);
    }
}

// ---- What can be done

// The middle of what can be touched, or another place there when something lies over it.
std::optional<Vec2> RestlessPlayer::FreePlaceOf(const BoxCollider& collider) const {
    static constexpr Vec2 shares[] = {{0, 0}, {0, -0.38f}, {0, 0.38f}, {-0.4f, 0}, {0.4f, 0}};
    const Object& object = collider.object();
    const UIRoot* const root = object.GetInParents<UIRoot>();
    const Camera* const camera = root ? root->camera() : Camera::Main();
    if (!camera) return std::nullopt;
    const Rect area = collider.WorldBounds();
    const Vec2 size = m_app->graphics().size();
    for (const Vec2 share : shares) {
        const Vec2 place =
            camera->WorldToScreen(area.center() + Vec2{share.x * area.width, share.y * area.height});
        if (!Rect{0, 0, size.x, size.y}.Contains(place)) continue;
        const Object* const widget = m_app->pointers().FindWidget(place);
        if (root ? widget == &object : !widget && m_app->pointers().FindInWorld(place) == &object)
            return place;
    }
    return std::nullopt;
}

RestlessPlayer::Sight RestlessPlayer::Look() const {
    Sight sight;
    for (const BoxCollider* const collider : m_app->stage().FindComponents<BoxCollider>()) {
        const Object& object = collider->object();
        const bool isWidget = object.GetInParents<UIRoot>() != nullptr;
        const char* kind = "tap";
        if (object.Get<TextInput>())
            kind = "type";
        else if (isWidget && !Offers(object, "OnClick") && Offers(object, "OnDrag"))
            kind = "drag";
        else if (isWidget ? !Offers(object, "OnClick")
                          : IsInBattle() ||
                                (!Offers(object, "OnPointerClick") && !Offers(object, "OnMouseUpAsButton")))
            continue;
        const auto place = FreePlaceOf(*collider);
        if (!place) continue;
        if (isWidget) sight.screens.insert(ScreenOf(object));
        sight.deeds.push_back({kind, PathOf(object), *place, IsChosen(object) || IsClosed(object)});
    }
    sight.name = LoadedSceneCheckUtil::currentScene();
    std::set<std::string> names;
    for (const Object* const screen : sight.screens) names.insert(PathOf(*screen));
    for (const std::string& name : names) sight.name += '+' + name;
    return sight;
}

// What wasn't tried yet is the most interesting, and so is the way there. Pictures are all alike.
double RestlessPlayer::InterestIn(const std::string& screen, const Deed& deed) const {
    const auto done = m_done.find(deed.path);
    const double fresh =
        (MayLeadNowhere(deed.path) ? 0.3 : 1) / (done == m_done.end() ? 1 : 1 + done->second);
    const auto way = m_ways.find(deed.path);
    if (way == m_ways.end() || way->second == screen) return fresh;
    const auto behind = m_interest.find(way->second);
    return behind == m_interest.end() ? fresh : std::max(fresh, 0.85 * behind->second);
}

RestlessPlayer::Deed RestlessPlayer::Choose(const Sight& sight) {
    if (Draw(300 / unrest) == 0) return {"restart"};
    if (meetsOthers && Draw(80 / unrest) == 0) return {Draw(3) ? "aside" : "nap"};
    // A battle is led by the player in one of three cases, else by the computer.
    const bool isHud = sight.name.find("BattleHud") != sight.name.npos && LoadedSceneCheckUtil::isBattleMap();
    if (!LoadedSceneCheckUtil::isBattleMap()) m_leadsItself = Draw(3) == 0;
    if (isHud && Draw(8 / unrest)) {
        if (m_leadsItself && BattlePlayer::IsTurn()) return {"fight"};
        const auto ai = std::ranges::find_if(
            sight.deeds, [](const Deed& deed) { return deed.path.ends_with("BtnAICancel"); });
        if (!m_leadsItself && BattlePlayer::IsTurn() && ai != sight.deeds.end()) return *ai;
        return {"watch"};
    }
    if (IsAskedWhetherToQuit(m_app->stage()) && Draw(20)) return {"back"};
    if (LoadedSceneCheckUtil::isGuildWarBattleMap() && Draw(3) == 0)
        return {"touch", "", {static_cast<float>(200 + Draw(900)), static_cast<float>(150 + Draw(400))}};
    // The clock decides for whoever lets it, so that matches come to their battle.
    if ((PopupMatchMaking::isAlive() || runningMatch.isPending) && Draw(10)) return {"watch"};
    if (sight.deeds.empty())
        return Draw(4) ? Deed{"watch"} : Deed{"touch", "", {640, 300}};  // a story is read on
    // Decks that can't be filled at once are filled hero by hero.
    const auto offers = [&](std::string_view end) {
        return std::ranges::find_if(
            sight.deeds, [=](const Deed& deed) { return deed.path.ends_with(end) && !deed.mayBeVain; });
    };
    const auto hero = offers("/HeroListItem"), march = offers("Battle_Deck/BtnGoBattle"),
               none = sight.deeds.end();
    const bool isDeck = offers("Battle_Deck/BtnConfirm") != none || march != none;
    const bool isByHand = isDeck && offers("/BtnAutoAssign") == none;
    if (march != none && m_stay % 12 > 7 && Draw(4)) return *march;
    if (hero != none && isByHand && Draw(10)) return *hero;
    // Half of the time the player goes on towards a battle, by the way that was taken least, and says yes to
    // what is asked then.
    const auto latest = m_lastDeeds.end() - std::min<std::ptrdiff_t>(3, std::ssize(m_lastDeeds));
    const auto yes = std::ranges::find(sight.deeds, "Common_popup_btn2/Bg/2btn/btn_yes", &Deed::path);
    if (yes != sight.deeds.end() && std::any_of(latest, m_lastDeeds.end(), LeadsOnward) && Draw(4))
        return *yes;
    if (Draw(2)) {
        const Deed* onward = nullptr;
        for (const Deed& deed : sight.deeds)
            if (LeadsOnward(deed.path) && (!onward || m_done[deed.path] < m_done[onward->path]))
                onward = &deed;
        if (onward) return *onward;
    }
    if (Draw(14) == 0 || (m_stay > 25 && m_stay % 3 == 0)) return {"back"};

    const Deed* best = nullptr;
    double most = -1, interest = 0;
    for (const Deed& deed : sight.deeds) {
        if (deed.kind == "drag" && Draw(3)) continue;
        const double each = InterestIn(sight.name, deed);
        interest = std::max(interest, each);
        const double weight = each + Draw(100) / 400.0;
        if (weight > most) most = weight, best = &deed;
    }
    m_interest[sight.name] = interest;
    if (!best || Draw(6) == 0)
        best = &sight.deeds[static_cast<std::size_t>(Draw(static_cast<int>(sight.deeds.size())))];
    return *best;
}

// Doesn't wait for what comes of a tap. The server answers in its own time meanwhile, so the same haste can
// come out differently.
void RestlessPlayer::TapInHaste(Vec2 place, const std::string& how) {
    const std::vector<Deed> deeds = Look().deeds;
    const auto found = std::ranges::find(deeds, how.substr(how.find(' ') + 1), &Deed::path);
    const Vec2 other = found == deeds.end() ? place : found->place;
    const auto touch = [&](std::initializer_list<Vec2> places) {
        for (const TouchPhase phase : {TouchPhase::began, TouchPhase::ended}) {
            for (int finger = 0; const Vec2 each : places) m_app->input().PushTouch(finger++, phase, each);
            m_app->Step();
        }
    };
    framesWait = false;
    if (how.starts_with("both")) {
        touch({place, other});
    } else {
        m_app->Tap(place);
        if (how == "leave") {
            m_app->input().PushKey(Key::Escape, true);
            m_app->input().PushKey(Key::Escape, false);
            m_app->Step();
        } else {
            touch({other});
        }
    }
    framesWait = true;
}

void RestlessPlayer::Perform(Deed& deed) {
    if (deed.kind == "back") {
        m_app->PressKey(Key::Escape);
    } else if (deed.kind == "restart") {  // as after a lost connection: the server doesn't end
        Util::Restart();
    } else if (deed.kind == "aside" || deed.kind == "nap") {  // looks at something else on the device
        const bool isNap = deed.kind == "nap";
        if (isNap) m_opponent.reset();  // with an opponent an hour would take an hour
        m_app->stage().Tell(&Component::OnApplicationPause, true);
        Step(1, isNap ? 3600 : 20);
        m_app->stage().Tell(&Component::OnApplicationPause, false);
    } else if (deed.kind == "watch") {
        // The computer's battles go on for up to a minute.
        for (int i = 0; i < 60 || (i < 600 && IsInBattle() && !BattlePlayer::IsTurn()); ++i) Step(3);
    } else if (deed.kind == "fight") {
        BattlePlayer(*m_app).ActOnce();
    } else if (deed.kind == "drag") {
        const Vec2 way = Draw(2) ? Vec2{0, Draw(2) ? 200.f : -200.f} : Vec2{Draw(2) ? 250.f : -250.f, 0};
        m_app->input().PushTouch(0, TouchPhase::began, deed.place);
        Step(1);
        m_app->input().PushTouch(0, TouchPhase::moved, deed.place + way);
        Step(1);
        m_app->input().PushTouch(0, TouchPhase::ended, deed.place + way);
        Step(1);
    } else {
        if (const auto how = std::exchange(m_haste, std::nullopt); how && deed.kind == "tap") {
            deed.mayBeVain = true;
            return TapInHaste(deed.place, *how);
        }
        m_app->Tap(deed.place);
        if (deed.kind == "type" && TextInput::selected()) {
            static const char* const texts[] = {"Danha",       "a",      "12", "999999",
                                                "Hello there", "가나다", "  ", "{0}%s"};
            const std::size_t length = TextInput::selected()->value().size();
            m_app->PressKey(Key::End);
            for (std::size_t i = 0; i < length; ++i) m_app->PressKey(Key::Backspace);
            const std::string text = Draw(2) ? "Danha" + std::to_string(Draw(1000)) : texts[Draw(8)];
            m_typed.insert(text);
            m_app->Type(text);
            if (Draw(3) == 0) m_app->PressKey(Key::Return);
        } else if (deed.kind == "tap" && Draw(10) == 0) {  // hasty fingers
            deed.mayBeVain = true;
            Step(Draw(6));
            m_app->Tap(deed.place);
        }
    }
}

bool RestlessPlayer::Do(const Sight& sight, Deed deed) {
    if (HasPlayer()) m_uid = Mine().info->uid;
    if (m_isToRule && HasPlayer()) RuleTheLand();
    MeetOpponent();
    const std::string key = sight.name + '|' + deed.path;
    const Picture earlier = See();
    Step(8);
    const Picture before = See();
    // The same notice once more looks like none.
    if (m_app->stage().FindComponent<PanelPopupCenterText>()) deed.mayBeVain = true;
    TakeRefusals();
    const int requests = m_requests;
    const auto tail = m_lastDeeds.size() > 2 ? m_lastDeeds.end() - 2 : m_lastDeeds.begin();
    if (std::find(tail, m_lastDeeds.end(), deed.text()) == m_lastDeeds.end())
        m_lastDeeds.push_back(deed.text());
    while (m_lastDeeds.size() > 12) m_lastDeeds.pop_front();
    m_diary << deed.text() << std::endl;
    if (deed.path.starts_with("Common_popup")) m_diary << "# " << QuestionAt(m_app->stage()) << std::endl;

    if (const auto frames = std::exchange(m_cutAfter, std::nullopt)) {
        Perform(deed);
        Step(*frames);
        End(true);
        Begin();
        return true;
    }
    const Warnings log;
    Perform(deed);
    const bool isFree = Settle();
    for (const LogLine& line : log.lines()) Complain(line.message, line.level >= LogLevel::error);
    if (IsPausedByNobody(m_app->stage())) Complain("the battle stands still, and nothing is open");
    const Picture after = See();

    const auto isNew = [&](const Label* label) {
        return !label->text().empty() && label->shownAlpha() > 0.05f &&
               !before.contains(label->object().id());
    };
    const bool isTold = std::ranges::any_of(m_app->stage().FindComponents<Label>(), isNew);
    for (const Answer& refusal : TakeRefusals())
        if (!isTold && !deed.mayBeVain &&  // a second tap may have answered the notice
            std::ranges::find(silentQuestions, refusal.path) == std::end(silentQuestions))
            Complain("refused without a word: " + refusal.path + " \"" + refusal.error + "\" " +
                     Short(refusal.arguments));
    if (!isFree && !m_app->IsQuitting()) {
        Complain("nothing can be touched any more");
        return false;
    }
    if (deed.kind == "tap") {
        // What changes by itself, such as a clock, tells nothing.
        const auto isSame = [&](const auto& each) {
            const auto was = before.find(each.first), past = earlier.find(each.first);
            if (was == before.end()) return false;
            return was->second == each.second || past == earlier.end() || past->second != was->second;
        };
        const bool isVain = !deed.mayBeVain && requests == m_requests && after.size() == before.size() &&
                            std::ranges::all_of(after, isSame);
        const int vain = isVain ? ++m_vain[key] : m_vain[key] = -1000;
        if (vain == 3 && !MayLeadNowhere(deed.path)) Complain("nothing comes of a tap on " + deed.path);
    }
    ++m_done[deed.path];
    m_ways[deed.path] = Look().name;
    if (requests != m_requests || Draw(10) == 0) CompareWithServer();
    return true;
}

// ---- What a person would complain about

RestlessPlayer::Picture RestlessPlayer::See() const {
    Picture picture;
    const std::hash<std::string> hash;
    const auto visit = [&](auto& self, const Object& object) -> void {
        if (!object.IsActive()) return;
        std::size_t value = 1;
        if (const auto* const label = object.Get<Label>()) value = value * 31 + hash(label->text());
        if (const auto* const sprite = object.Get<Sprite>()) value = value * 31 + hash(sprite->sprite());
        if (const auto* const input = object.Get<TextInput>())
            value = value * 31 + hash(input->value()) + input->IsSelected();
        const Vec2 place = object.position().xy();
        value =
            value * 31 + static_cast<std::size_t>(std::lround(place.x / 4) * 4096 + std::lround(place.y / 4));
        picture[object.id()] = value;
        for (int i = 0; i < object.childCount(); ++i) self(self, *object.Child(i));
    };
    for (const auto& root : m_app->stage().roots()) visit(visit, *root);
    return picture;
}

// ---- What the client still remembers

// Back to the world map, with nothing over it.
bool RestlessPlayer::GoHome() {
    for (int i = 0; i < 60 && !m_app->IsQuitting(); ++i) {
        if (!Settle()) return false;
        const bool isHome = LoadedSceneCheckUtil::isWorldMap() && IsAskedWhetherToQuit(m_app->stage());
        const Sight sight = Look();
        const auto login = std::ranges::find_if(
            sight.deeds, [](const Deed& deed) { return deed.path.ends_with("LoginUI/BtnLogin"); });
        if (login != sight.deeds.end())
            m_app->Tap(login->place);
        else
            m_app->PressKey(Key::Escape);
        if (isHome) return Settle();
    }
    return false;
}

// What each button of the map leads to, by screen and place there.
std::map<std::string, std::string> RestlessPlayer::LookAround() {
    // Goods grow, offers take turns, mail comes, battles are forgotten after a week, guilds grow and lose
    // their rank, and the way to write in the chat is the player's choice of the day.
    static const std::set<std::string> mayChange = {
        "TownList", "TopGoodsInfo", "Tooltip_money", "Offers", "PanelMail",
        "Battles",  "GuildTag",     "GuildMarkBig",  "Exp",    "Chat"};
    std::map<std::string, std::string> seen;
    if (!GoHome()) return seen;
    for (const Deed& way : Look().deeds) {
        const auto has = [&](const char* part) { return way.path.find(part) != way.path.npos; };
        if (way.kind != "tap" || way.path.empty() || has("Btn_SwitchLobbyAndMap") || has("BtnComplete"))
            continue;
        const Sight home = Look();
        const auto found = std::ranges::find(home.deeds, way.path, &Deed::path);
        if (found == home.deeds.end()) continue;
        m_app->Tap(found->place);
        if (!Settle()) return {};
        std::map<std::string, int> alike;
        const auto visit = [&](auto& self, const Object& object) -> void {
            if (!object.IsActive() || mayChange.contains(object.name())) return;
            std::string value;
            if (const auto* const label = object.Get<Label>()) value = label->text();
            if (const auto* const sprite = object.Get<Sprite>())
                value += '(' + std::string(sprite->sprite()) + ')';
            if (!value.empty()) {
                const std::string path = way.path + ": " + PathOf(object);
                seen[path + '#' + std::to_string(++alike[path])] = value;
            }
            for (int i = 0; i < object.childCount(); ++i) self(self, *object.Child(i));
        };
        for (const auto& root : m_app->stage().roots()) visit(visit, *root);
        if (!GoHome()) return {};
    }
    return seen;
}

void RestlessPlayer::CompareWithNewStart() {
    Note("compare");
    if (!GoHome()) return;
    LookAround();  // what changes with the first visit isn't meant
    const auto before = LookAround(), again = LookAround();
    End(false);
    Begin();
    LookAround();
    const auto anew = LookAround(), after = LookAround();
    std::printf("compared %zu texts and pictures with %zu after a new start\n", before.size(), after.size());
    for (const auto& [place, value] : before) {
        const auto was = again.find(place), is = anew.find(place), stays = after.find(place);
        if (was == again.end() || is == anew.end() || stays == after.end()) continue;
        if (was->second == value && is->second == stays->second && is->second != value)
            Complain("after a new start \"" + Short(is->second) + "\" instead of \"" + Short(value) +
                     "\" at " + place);
    }
}

std::vector<RestlessPlayer::Answer> RestlessPlayer::TakeRefusals() {
    const std::lock_guard lock(m_mutex);
    return std::exchange(m_refusals, {});
}

void RestlessPlayer::Inspect(Sight& sight) {
    if (m_screens.insert(sight.name).second && isParticular) {
        const auto find = [&] {
            std::set<std::string> faults;
            for (const Object* const screen : sight.screens)
                for (const std::string& fault : ::Inspect(*m_app, *screen)) faults.insert(fault);
            return faults;
        };
        if (const std::set<std::string> faults = find(); !faults.empty()) {
            Step(30);  // a screen may still be growing into its place
            sight = Look();
            for (const std::string& fault : find())
                if (faults.contains(fault)) Complain(fault);
        }
    }
    for (const Label* const label : m_app->stage().FindComponents<Label>()) {
        const std::string& text = label->text();
        if (text.empty() || m_typed.contains(text) || text.find("{0}%s") != text.npos ||
            !m_texts.insert(text).second)
            continue;
        const auto has = [&](std::string_view part) { return text.find(part) != text.npos; };
        const bool isWord = text.size() > 4 && !has(" ");
        const auto is = [&](int (*kind)(int)) {
            return std::ranges::any_of(text,
                                       [=](char c) { return kind(static_cast<unsigned char>(c)) != 0; });
        };
        const bool isCode = isWord && std::islower(static_cast<unsigned char>(text[0])) && is(std::isupper) &&
                            std::ranges::all_of(text, [](unsigned char c) { return std::isalnum(c); });
        if (has("{0") || has("{1") || has("{2") || has("%s") || has("%d") || has("0001-") ||
            (isWord && has("_")) || isCode)
            Complain("written for machines: \"" + Short(text) + "\" at " + PathOf(label->object()) + " in " +
                     sight.name);
    }
}

void RestlessPlayer::CompareWithServer() {
    if (!HasPlayer() || IsAskedToRetry(m_app->stage())) return;         // the answer is still on its way
    if (IsInBattle() || LoadedSceneCheckUtil::isScenarioMap()) return;  // with heroes who belong to nobody
    m_app->server().Visit([&](World& world) {
        Holder* const me = world.Find(Mine().info->uid);
        if (!me) return;
        for (const std::string& difference : DifferencesFromServer(*me)) Complain(difference);
    });
}

void RestlessPlayer::Complain(const std::string& what, bool isError) {
    // Neither ids and amounts nor details make another fault of it.
    std::string kind = what.substr(0, what.find('\n'));
    std::erase_if(kind, [](unsigned char c) { return std::isdigit(c); });
    if (!m_known.insert(kind).second) return;
    std::string fault = what + "\n  in " + m_screen + ", after";
    for (const std::string& deed : m_lastDeeds) fault += "\n    " + deed;
    m_faults.push_back(fault);
    if (isError) m_errors.push_back(fault);
    KeepPicture(*m_app, m_pictures + std::to_string(m_faults.size()));
    std::printf("FAULT %s\n", fault.c_str());
    std::fflush(stdout);
}
