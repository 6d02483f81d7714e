/*
 * Mutes the game's music on each reported state of the device's player but Paused and Stopped, so
 * an interruption or seeking counts as playing too.
 */
#include "net/device_music.h"

#include "core/looks/bgm_player.h"
#include "net/platform.h"
#include "player/user_options.h"

ENUM(PlaybackState, Interrupted, Paused, Playing, SeekingBackward, SeekingForward, Stopped)

static void OnPlaybackStateChanged(const std::string& name) {
    const EnumMember* const state = TableOf<PlaybackState>().Find(name);
    if (!state) return engine::LogWarning("the device's music player is " + name);
    const PlaybackState now{state->value};
    const bool isOver = now == PlaybackState::Paused || now == PlaybackState::Stopped;
    // With the game's music switched off in the options, the end of the player's own music must
    // not unmute it.
    if (isOver && !UserOptions::instance().bgm) return;
    engine::SoundManager::SetMute(engine::SoundChannel::music, !isOver);
    BGMPlayer::instance().MuteMusic(!isOver);
}

void MusicPlayerPlaybackStateHandler::InitPlaybackStateHandler() {
    Platform::instance().listeners["PlaybackStateChanged"] = OnPlaybackStateChanged;
}
