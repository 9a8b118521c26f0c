/// What nearly every screen includes. It is precompiled: a change to one of these compiles them all.
#pragma once

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/widget/Button.h"
#include "engine/widget/Image.h"
#include "engine/widget/Label.h"
#include "game/base/FLocalizeString.h"
#include "game/rules/Ports.h"
#include "game/state/GameInfo.h"
#include "game/ui/framework/FComponent.h"
#include "game/ui/framework/FList.h"
#include "game/ui/framework/FManager.h"
#include "game/ui/framework/FSlot.h"
#include "game/ui/framework/FTab.h"
#include "game/ui/framework/FUnit.h"
#include "game/ui/framework/Widgets.h"
