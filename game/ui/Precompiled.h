/// The precompiled header of the screens: what many of them include. A change to one of these compiles them all.
/// GCC makes the templates that inline functions use anew in every file, so these headers keep such functions in their sources.
#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/core/Text.h"
#include "engine/scene/Tween.h"
#include "game/base/Application.h"
#include "game/base/Formats.h"
#include "game/characters/model/DravixUnit.h"
#include "game/requests/Request.h"
#include "game/rules/Goods.h"
#include "game/rules/Names.h"
#include "game/rules/Pictures.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/Screen.h"
#include "game/services/ResourceMgr.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/common/widgets/StatUnits.h"
#include "game/ui/slots/UICharListSlot.h"
#include "game/ui/slots/UIItemListSlot.h"
