/*
 * Turns the text of a clip file into clips, and finds clips by name or number. Setting a library's
 * path reads the file through ReadClips, which goes line by line and keeps the current atlas and
 * the last clip as its state. Settings and events are both split into words by ReadWords and then
 * handled by ReadSetting or ReadEvent. A word that isn't understood leads to a warning, and
 * reading goes on with the next line.
 */
#include "core/looks/kit2d_sprite_animation.h"

#include "core/looks/color_util.h"
#include "engine/application.h"
#include "engine/drawing/text.h"
#include "engine/files/resources.h"
#include "engine/log.h"

COMPONENT(kit2dSpriteAnimation)

engine::SpriteFrame kit2dSpriteAnimationFrame::sprite() const {
    // Frames whose name wasn't in the atlas are kept with a negative id, so they yield an empty
    // sprite here.
    if (!spriteCollection || spriteId < 0 || spriteId >= static_cast<int>(spriteCollection->frames().size()))
        return {};
    return spriteCollection->frames()[static_cast<std::size_t>(spriteId)].second;
}

// ---- The library

void kit2dSpriteAnimation::Describe(engine::ComponentClass& type) {
    type.Field("path", &kit2dSpriteAnimation::path, &kit2dSpriteAnimation::SetPath);
    type.Copied(&kit2dSpriteAnimation::clips);
}

void kit2dSpriteAnimation::SetPath(const std::string& path) {
    m_path = path;
    const auto text = engine::Application::instance().resources().Read(path, {".clips"});
    if (!text) engine::LogWarning("no clips " + path);
    // A missing file leaves the library without clips rather than with those of the path before.
    clips = ReadClips(text.value_or(""), path);
}

// The id is the clip's place in the list, so it holds only until the clips are read again. Of two
// clips with one name the first is found.
int kit2dSpriteAnimation::GetClipIdByName(std::string_view name) const {
    const auto found =
        std::ranges::find(clips, name, [](const ClipPtr& clip) { return std::string_view(clip->name); });
    return found == clips.end() ? -1 : static_cast<int>(found - clips.begin());
}

kit2dSpriteAnimation::ClipPtr kit2dSpriteAnimation::GetClipById(int id) const {
    // The -1 that GetClipIdByName gives for an unknown name ends here as none, which is why
    // GetClipByName needs no test of its own.
    return id >= 0 && id < static_cast<int>(clips.size()) ? clips[static_cast<std::size_t>(id)] : nullptr;
}

kit2dSpriteAnimation::ClipPtr kit2dSpriteAnimation::GetClipByName(std::string_view name) const {
    return GetClipById(GetClipIdByName(name));
}

kit2dSpriteAnimation::ClipPtr kit2dSpriteAnimation::FirstValidClip() const {
    // Only the first frame is looked at; later ones may still lack a sprite.
    const auto found = std::ranges::find_if(clips, [](const ClipPtr& clip) {
        return !clip->Empty() && clip->frames[0].spriteCollection && clip->frames[0].spriteId != -1;
    });
    return found == clips.end() ? nullptr : *found;
}

// ---- The text file

namespace {

using Clip = kit2dSpriteAnimationClip;

// "name=1,2,3": the numbers, as many as there are.
std::array<float, 3> Numbers(std::string_view text) {
    // Missing or unreadable numbers stay 0 and those after the third are dropped: "0.05,0.2" gives
    // 0.05, 0.2 and 0.
    std::array<float, 3> numbers{};
    std::size_t count = 0;
    for (const std::string_view word : text::Split(text, ','))
        if (count < numbers.size()) numbers[count++] = text::Parse<float>(word).value_or(0);
    return numbers;
}

bool ReadSetting(Clip& clip, std::string_view name, std::string_view value) {
    // The place in this list becomes the enum value, so the order must be that of WrapMode: "Once"
    // stands at 2, as WrapMode::Once does.
    static constexpr std::string_view modes[] = {"Loop",        "LoopSection", "Once",  "PingPong",
                                                 "RandomFrame", "RandomLoop",  "Single"};
    if (name == "fps") {
        clip.fps = text::Parse<float>(value).value_or(0);
        return clip.fps > 0;
    }
    if (name == "loopStart") {
        clip.loopStart = text::Parse<int>(value).value_or(-1);
        return clip.loopStart >= 0;
    }
    const auto mode = std::ranges::find(modes, value);
    // An unknown mode leaves the clip's mode as it was.
    if (name != "wrap" || mode == std::end(modes)) return false;
    clip.wrapMode = static_cast<Clip::WrapMode>(mode - std::begin(modes));
    return true;
}

bool ReadEvent(kit2dSpriteAnimationFrame& frame, std::string_view name, std::string_view value) {
    kit2dCustomTrigger& trigger = frame.customTrigger;
    // Done for every event, though some use the text itself; for those the numbers go unused.
    const auto [first, second, third] = Numbers(value);
    if (name == "hit") {
        trigger.Hit = true;
    } else if (name == "directionHit") {
        trigger.DirectionHit = true;
    } else if (name == "common") {
        trigger.commonTriggerID = value;
    } else if (name == "effect") {
        const std::size_t at = std::min(value.find('@'), value.size());
        const auto place = Numbers(value.substr(std::min(at + 1, value.size())));
        // The empty braces here and below stand for the inherited Label. Effects and sounds add up
        // when a line names several, while a repeated colour or camera event replaces the one
        // before.
        trigger.EffectList.push_back({{}, std::string(value.substr(0, at)), {place[0], place[1]}});
    } else if (name == "color") {
        trigger.SpriteColor = {{}, true, ParseUtil::ParseRGBColor(value)};
    } else if (name == "shake") {
        trigger.CameraShake = {{}, true, first, second};
    } else if (name == "move") {
        trigger.CameraMove = {{}, true, {first, second}, third};
    } else if (name == "zoom") {
        trigger.CameraZoom = {{}, true, first, second};
    } else if (name == "time") {
        trigger.TimeControl = {{}, true, first, second};
    } else if (name == "sound") {
        // The id passes through a float, which holds each whole number exactly only up to
        // 16,777,216.
        trigger.AudioIDs.push_back(static_cast<int>(first));
    } else if (name == "addedSound") {
        trigger.AudioIDsAdded.push_back(static_cast<int>(first));
    } else if (name == "info") {
        frame.eventInfo = value;
    } else if (name == "int") {
        frame.eventInt = static_cast<int>(first);
    } else if (name == "float") {
        frame.eventFloat = first;
    } else {
        return false;
    }
    return true;
}

// Hands over the words of a line as "name=value", and answers whether all were understood.
template <class Read>
bool ReadWords(std::string_view line, Read read) {
    // Stops at the first word that isn't understood: of "hit foo sound=1041" the hit is set, but
    // the sound is not read. Values can't contain spaces, since those part the words.
    return std::ranges::all_of(text::SplitFilled(line, ' '), [&](std::string_view word) {
        // A word without "=" is a name with an empty value, as "hit" is.
        const std::size_t equals = std::min(word.find('='), word.size());
        return read(word.substr(0, equals), word.substr(std::min(equals + 1, word.size())));
    });
}

}  // namespace

// Adds to what the frame already has, and leaves triggerEvent to the caller.
bool ReadEvents(std::string_view words, kit2dSpriteAnimationFrame& frame) {
    return ReadWords(words, [&](auto name, auto value) { return ReadEvent(frame, name, value); });
}

std::vector<kit2dSpriteAnimation::ClipPtr> ReadClips(std::string_view text, std::string_view source) {
    std::vector<kit2dSpriteAnimation::ClipPtr> clips;
    // Holds for all frames that follow, across clips, until another atlas line. Each frame shares
    // ownership, so the atlas lives as long as they do.
    std::shared_ptr<const engine::Atlas> atlas;
    for (std::string_view line : text::SplitFilled(text, '\n')) {
        line = text::Trim(line);
        if (line.empty() || line.front() == '#') continue;
        bool isGood = true;
        if (line.starts_with("atlas ")) {
            atlas = engine::Textures::Current().LoadAtlas(text::Trim(line.substr(6)));
        } else if (line.starts_with("clip ")) {
            line.remove_prefix(5);
            Clip& clip = *clips.emplace_back(std::make_shared<Clip>());
            clip.name = line.substr(0, line.find(' '));
            // What is left are the settings, and a warning about this line will show only them.
            line.remove_prefix(clip.name.size());
            isGood = ReadWords(line, [&](auto name, auto value) { return ReadSetting(clip, name, value); });
        } else if (!clips.empty()) {
            const std::size_t colon = std::min(line.find(':'), line.size());
            for (const std::string_view name : text::SplitFilled(line.substr(0, colon), ' ')) {
                // A frame is added even when its name is unknown, so the clip keeps its length and
                // timing and only that picture is missing.
                kit2dSpriteAnimationFrame& frame = clips.back()->frames.emplace_back();
                frame.spriteCollection = atlas;
                frame.spriteId = atlas ? atlas->IndexOf(name) : -1;
                isGood &= frame.spriteId >= 0;
            }
            // The events go to the last frame named on the line: in "attack_f_1 attack_f_2 : hit"
            // only the second one hits. A line that begins with the colon adds to the last frame
            // of an earlier line, if the clip has one.
            if (colon < line.size() && !clips.back()->Empty()) {
                kit2dSpriteAnimationFrame& frame = clips.back()->frames.back();
                frame.triggerEvent = true;
                isGood &= ReadEvents(line.substr(colon + 1), frame);
            }
        } else {
            // Frames need a clip to belong to, so lines before the first clip are only reported.
            isGood = false;
        }
        // What was understood before the bad word stays in the clip.
        if (!isGood) engine::LogWarning(std::string(source) + ": not understood: " + std::string(line));
    }
    return clips;
}
