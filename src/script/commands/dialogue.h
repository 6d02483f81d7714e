// What somebody says in a script.
#pragma once

#include "script/story_view.h"
#include "script/target_info.h"

// Whoever is still on the way somewhere speaks after that.
engine::Routine SayLine(TargetInfo::Speaker speaker, StoryView::Line line);
