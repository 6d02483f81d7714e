// Lines that are spoken in a script.
#pragma once

#include "script/story_view.h"
#include "script/target_info.h"

// A speaker who is still walking talks after arriving.
engine::Routine SayLine(TargetInfo::Speaker speaker, StoryView::Line line);
