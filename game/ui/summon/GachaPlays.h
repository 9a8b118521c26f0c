/// The cut-scene sequences of summons and boxes. Each runs as a task of the DirectorUIManager, one at a time: await the handle
/// or drop it. The skip button, a missing director and a missing model all lead to the same ending, with the screens back.
#pragma once

#include "engine/task/Task.h"
#include "game/state/RewardData.h"

#include <functional>
#include <memory>
#include <vector>

class PortalData;

/// Summons, and starts the cut scene if that succeeded.
TaskOf<bool> PortalSummon(std::shared_ptr<const PortalData> portal, int count, int selectCostIndex);

// These two show GameInfo::PortalResultData: the gate, the introductions, and then UIPortalSummonResultPopup.
TaskHandle PlayGachaUnit(bool isSingle);
TaskHandle PlayGachaUnitWepon();

/// Introduces the units of rarity 3 and up among the rewards. With `isPortal` it ends on the summon's result, else with the
/// lobby's music.
TaskHandle PlayUnitIntro(std::vector<RewardData> rewardDatas, bool isPortal, std::function<void()> callBack = {});
TaskHandle PlayUnitWeaponIntro(std::vector<RewardData> rewardDatas, bool isPortal);

/// A box bursts open, before a reward popup.
TaskHandle PlayBoxGacha(std::function<void()> callBack);

/// Directors stop the music. Outside the lobby this does nothing.
void PlayLobbyMusic();
