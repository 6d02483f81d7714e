#include "battle/record/battle_save.h"

#include "battle/deck/battle_modes.h"
#include "battle/field/geo_man.h"
#include "battle/record/undo.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_relations.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/resource_manager.h"
#include "core/restart.h"
#include "core/texts/format.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/files/archive.h"
#include "engine/files/crypto.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"
#include "engine/log.h"
#include "net/login_steps.h"
#include "net/server_time.h"
#include "patch/patcher_util.h"
#include "player/my_user_data.h"
#include "script/event_scenario.h"
#include "ui/popups/panel_popup_center_text.h"

using EnumData::BattleMode;
using EnumData::UnitActionChangeReason;
using Zorvik::UnitSide;

namespace BattleRecorder::Manager {

static constexpr const char *headerFileName = "zvonhead", *historyFileName = "zvonhist";
static constexpr int version = 55;

static engine::Application& App() { return engine::Application::instance(); }
static std::string_view AsText(std::span<const std::uint8_t> bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

// ---- The header: what the battle was begun with

namespace {

struct Header {
    std::vector<std::uint8_t> bytes;
    OptimizedBinaryReader rest{bytes};  // the part of the header that SceneDataPipe reads
    std::uint64_t uid = 0, battleSrl = 0;
    BattleMode battleMode{};

    // None without a file, and for a file that this client didn't write.
    static std::unique_ptr<Header> Open() {
        const auto file = App().files().Read(headerFileName);
        if (!file) return nullptr;
        const auto text = engine::Decipher(engine::Cipher::aesEcb, engine::Padding::zeros, Key(), "", *file);
        if (!text) return nullptr;
        std::unique_ptr<Header> opened(new Header);
        opened->bytes.assign(text->begin(), text->end());
        opened->rest = OptimizedBinaryReader(opened->bytes);
        try {
            if (opened->rest.ReadInt32() != version) return nullptr;
            opened->rest.ReadAll(opened->uid, opened->battleMode, opened->battleSrl);
            return opened;
        } catch (const RecordError&) {
            return nullptr;
        }
    }
    static std::string Key() { return App().settings().Text("BATTLE_SAVE_KEY"); }
};
std::unique_ptr<Header> header;  // kept while the battle is being made ready

}  // namespace

static bool SaveHeader() {
    const SceneDataPipe& battle = TheBattle();
    OptimizedBinaryWriter writer;
    writer.WriteAll(version, Mine().info->uid, battle.battleMode(), battle.battleSrl);
    battle.WriteInvariants(writer);
    const auto file = engine::Encipher(engine::Cipher::aesEcb, engine::Padding::zeros, Header::Key(), "",
                                       AsText(writer.bytes()));
    if (!file) throw std::runtime_error("BATTLE_SAVE_KEY must have 16 characters");
    return isHeaderWritten = App().files().Write(headerFileName, *file);
}

static bool IsExpired(const Header& saved) {
    if (saved.battleMode != BattleMode::Siege && saved.battleMode != BattleMode::Sham) return false;
    if (saved.battleSrl == 0) return false;  // its start got lost, and the server judges it when it goes on
    const DateTime begin = ServerTime::GetDateTime(saved.battleSrl);
    return begin + TimeSpan::FromMinutes(Util::minutesOfSavedSiege) < ServerTime::Now();
}

bool ValidateSaveFile() {
    header = Header::Open();
    if (!header || header->uid != Mine().info->uid || IsExpired(*header)) {
        DeleteSaveFile();
        return false;
    }
    TheBattle().SetBattleMode(header->battleMode);
    TheBattle().battleSrl = header->battleSrl;
    return true;
}

bool LoadBattleSetting() {
    const auto saved = std::move(header);
    try {
        return saved && TheBattle().ReadInvariants(saved->rest);
    } catch (const std::exception& error) {
        engine::LogCurrentException("the saved battle");
        TheBattle().exceptionWhileLoading = error.what();
        return false;
    }
}

std::optional<std::uint64_t> ReadBattleSrl(std::string_view authId) {
    const auto saved = Header::Open();
    try {
        if (saved && SceneDataPipe::ReadSavedAuthId(saved->rest) == authId) return saved->battleSrl;
    } catch (const RecordError&) {  // a header that can't be read must not keep the player out
    }
    DeleteSaveFile();
    return std::nullopt;
}

// ---- The history: what has happened

static CryptoMemoryStream HistoryCipher() {
    return {static_cast<std::uint8_t>(TheBattle().battleSrl), static_cast<std::uint8_t>(Mine().info->uid)};
}

static std::uint64_t AddToSum(std::uint64_t sum, std::string_view text) {
    for (const char byte : text) sum = (sum ^ static_cast<std::uint8_t>(byte)) * 0x100000001B3;
    return sum;
}
constexpr std::uint64_t emptySum = 0xCBF29CE484222325;

// The checksum of what the history relies on: the battle's event script, whose commands it names by their
// places, the map, and the tables that tell how strong everybody is, since blows are kept as differences.
static std::uint64_t SumOfContent() {
    std::uint64_t sum = emptySum;
    for (const std::string& file :
         {Format("Events/{0}.xml", EventScenario::instance().main.name),
          Format("Map/{0}.xml", GeoMan::instance().mapID), std::string("PermanentData/Units.asset"),
          std::string("PermanentData/Jobs.asset"), std::string("PermanentData/MapObjects.asset")})
        sum = AddToSum(sum, ResourceManager::instance().LoadResource<std::string>(file).value_or(""));
    return sum;
}

// The seal stands behind the history, and shows damage that would still make a battle. It begins with the sum
// of the content, or 0 when the battle was saved before its script was there. Files without a seal are older,
// and nobody knows their content.
struct Seal {
    static constexpr std::uint64_t mark = 0x326D75735F62767A;  // "zvb_sum2"
    static constexpr std::size_t number = sizeof(std::uint64_t);

    // The checksum of the header and of all that stands before the mark.
    static std::uint64_t Sum(std::span<const std::uint8_t> file) {
        return AddToSum(AddToSum(emptySum, App().files().Read(headerFileName).value_or("")), AsText(file));
    }
    static bool IsOn(std::span<const std::uint8_t> file) {
        return file.size() >= 3 * number && OptimizedBinaryReader(file.last(2 * number)).ReadUInt64() == mark;
    }
    // Answers whether the content is still that of the battle.
    static bool Check(std::span<const std::uint8_t> file) {
        if (!IsOn(file)) return false;
        std::uint64_t content = 0, itsMark = 0, itsSum = 0;
        OptimizedBinaryReader(file.last(3 * number)).ReadAll(content, itsMark, itsSum);
        if (itsSum != Sum(file.first(file.size() - 2 * number)))
            throw RecordError("the saved battle is damaged");
        return content == 0 || content == SumOfContent();
    }
};

// The comrades that passives have counted: the unit's index, the passive and the number, for each. No later
// count gives the same, since units come, go and change sides.
static std::vector<std::int32_t> CountedComrades() {
    std::vector<std::int32_t> counted;
    for (const UnitData* const unit : TroopMan::instance().allUnitData())
        for (const auto& passive : unit->userUnit().spActions())
            if (passive->comrades >= 0)
                counted.insert(counted.end(), {static_cast<std::int32_t>(unit->unitIndex), passive->id(),
                                               passive->comrades});
    return counted;
}
static void RestoreComrades(std::span<const std::int32_t> counted) {
    for (; counted.size() >= 3; counted = counted.subspan(3))
        if (const UnitData* const unit =
                TroopMan::instance().GetUnitByIndex(static_cast<std::uint32_t>(counted[0])))
            for (const auto& passive : unit->userUnit().spActions())
                if (passive->id() == counted[1]) passive->comrades = counted[2];
}

// Without room on the device the battle goes on all the same.
static void GiveUpSaving() {
    DeleteSaveFile();
    isHeaderWritten = false;
    static std::uint64_t toldIn = 0;  // the battle in which the player was told
    if (runningBattle.controlStatus && std::exchange(toldIn, TheBattle().battleSrl) != TheBattle().battleSrl)
        PanelPopupCenterText::Show("기기에 공간이 없어 이 전투는 나중에 이어서 할 수 없습니다.", 3);
}

// The battle as it was saved last: all that stands between the player's uses and the seal's sum.
static std::vector<std::uint8_t> savedBattle;

void Save(bool withHistory) {
    if (!isHeaderWritten && !SaveHeader()) return GiveUpSaving();
    OptimizedBinaryWriter battle;
    battle.Write(withHistory);
    if (withHistory) battle.WriteAll(history, CountedComrades());
    // A battle is saved first before its script is there.
    const bool hasBegun = history.curTurn() && !history.turns[0]->actions.empty();
    battle.Write(hasBegun ? SumOfContent() : std::uint64_t{0});
    savedBattle = battle.Take();
    SaveUses();
}
void SaveUses() {
    if (savedBattle.empty() || !isHeaderWritten) return Save(true);
    const RunningBattle::Used& used = runningBattle.used;
    OptimizedBinaryWriter writer;
    writer.WriteAll(used.AIModeSilverPaid, used.usedUndoActionCount, used.turnExtended, used.fastforwardPaid,
                    used.battlePlayTime, used.unitExpBoost);
    for (const std::uint8_t byte : savedBattle) writer.Write(byte);
    writer.WriteAll(Seal::mark, Seal::Sum(writer.bytes()));
    std::vector<std::uint8_t> bytes = writer.Take();
    HistoryCipher().Pass(bytes);
    // The next action writes the file anew.
    if (!App().files().Write(historyFileName, AsText(bytes), engine::Safety::withSystem)) GiveUpSaving();
}
void SaveStartBattle() {
    isHeaderWritten = false;
    Save(true);
}
void SaveStartBattleWithoutHistory() {
    isHeaderWritten = false;
    Save(false);
}

// Answers the counted comrades, which older files don't tell.
static std::vector<std::int32_t> LoadHistory() {
    const auto file = App().files().Read(historyFileName);
    if (!file) throw std::runtime_error("History file does not exists");
    std::vector<std::uint8_t> bytes(file->begin(), file->end());
    HistoryCipher().Pass(bytes);
    hasContentChanged = !Seal::Check(bytes);
    OptimizedBinaryReader reader(bytes);
    RunningBattle::Used& used = runningBattle.used;
    reader.ReadAll(used.AIModeSilverPaid, used.usedUndoActionCount, used.turnExtended, used.fastforwardPaid,
                   used.battlePlayTime, used.unitExpBoost);
    savedBattle.clear();
    history.Reset();
    std::vector<std::int32_t> comrades;
    if (hasContentChanged) {
        history.turns.clear();
        return comrades;
    }
    savedBattle.assign(bytes.end() - static_cast<std::ptrdiff_t>(reader.remaining()),
                       bytes.end() - 2 * Seal::number);
    if (!reader.ReadBoolean()) return comrades;
    reader.ReadAll(history);  // the history may have no turns
    if (reader.remaining() > 3 * Seal::number) reader.ReadAll(comrades);
    return comrades;
}

// Answers false when the call fails, which ends the loading.
template <class Call>
static bool Try(const Call& call) {
    try {
        call();
        return true;
    } catch (const std::exception& error) {
        engine::LogWarning(Format("the saved battle can't go on: {0}", error.what()));
        TheBattle().exceptionWhileLoading = error.what();
        return false;
    }
}

// Does the history again. Answers which of the player's units has acted last.
static engine::RoutineOf<UnitData*> ApplyHistory() {
    const TroopMan& troops = TroopMan::instance();
    UnitData* focus = nullptr;
    const Replay replay;
    for (const auto& turn : replay.history.turns) {
        for (UnitData* const unit : troops.allUnitData())
            if (unit->isAlive()) unit->SetCompleteAction(false, UnitActionChangeReason::turnChange);
        runningBattle.ownerActionCount = 0;
        for (const auto& action : turn->actions) {
            bool needsFrame = false;
            if (!Try([&] { needsFrame = action->_ApplyOnLoading(); })) co_return nullptr;
            if (needsFrame) co_await engine::NextFrame();
            UnitRelationMan::instance().Follow(*action);
            if (const auto* const completion = dynamic_cast<UnitActionComplete*>(action.get()))
                if (UnitData* const actor = completion->GetActor();
                    actor && actor->unitSide() == UnitSide::OWN)
                    focus = actor;
        }
    }
    co_return focus;
}
engine::RoutineOf<UnitData*> LoadHistoryAndApply() {
    TheBattle().exceptionWhileLoading.clear();
    std::vector<std::int32_t> comrades;
    if (!Try([&] { comrades = LoadHistory(); }) || history.turns.empty()) co_return nullptr;
    UnitData* const focus = co_await ApplyHistory();
    if (!TheBattle().exceptionWhileLoading.empty()) co_return nullptr;
    RestoreComrades(comrades);
    TroopMan::instance().InvalidateAllUnitStats();
    StepBackWhenAllHaveActed();
    co_return focus ? focus : TroopMan::instance().GetLeaderUnit(UnitSide::OWN);
}

// ---- The end of the save

static const bool dropsBattleSave = Steps<LoginStep>::Fill(LoginStep::dropBattleSave, [] {
    if (loginReply.packet().Get("battleSrlInvalid", false)) DeleteSaveFile();
    if (App().files().Exists(headerFileName))
        TheBattle().myData = loginReply.packet().Object("myData").members();
});

void DeleteSaveFile() {
    TheBattle().myData = nullptr;
    header = nullptr;
    savedBattle.clear();
    for (const char* const file : {headerFileName, historyFileName}) App().files().Delete(file);
}

// Takes the account's id, which has two bytes a letter, out of the header: readers of a battle shouldn't
// learn the account.
static std::string WithoutAccount(std::string_view file) {
    using engine::Cipher, engine::Padding;
    const auto text = engine::Decipher(Cipher::aesEcb, Padding::zeros, Header::Key(), "", file);
    if (!text) return {};
    std::string account, nobody;
    for (const char letter : App().preferences().GetText(ClientConst::STORED_UID_KEY)) {
        account += {letter, '\0'};
        nobody += {'0', '\0'};
    }
    return engine::Encipher(Cipher::aesEcb, Padding::zeros, Header::Key(), "",
                            text::Replace(*text, account, nobody))
        .value_or("");
}

static std::string PackSave() {
    const SceneDataPipe& battle = TheBattle();
    std::vector<std::pair<std::string, std::string>> files;
    if (!battle.exceptionWhileLoading.empty())
        files.emplace_back("exception", ResourceManager::instance().bundleVersion + '\n' +
                                            PatcherUtil::GetBundleTarget() + '\n' +
                                            battle.exceptionWhileLoading);
    if (const auto file = App().files().Read(headerFileName))
        files.emplace_back(headerFileName, WithoutAccount(*file));
    if (auto file = App().files().Read(historyFileName))
        files.emplace_back(historyFileName, std::move(*file));
    if (json::value myData = battle.myData; myData.is_object()) {
        myData.as_object().erase("auth");
        files.emplace_back("myUserData.json", json::serialize(myData));
    }
    return engine::PackZip({files.begin(), files.end()});
}

engine::Routine SendSaveFileToServer() {
    std::string content;
    if (engine::Guard("a damaged battle", [&] { content = engine::ToBase64(PackSave()); }))
        co_await HttpRequest::SendAndWait("/log/clientFile",
                                          {{"fileName", "gameSave.zip"}, {"fileContent", content}});
    DeleteSaveFile();
    Util::Restart();
}

}  // namespace BattleRecorder::Manager
