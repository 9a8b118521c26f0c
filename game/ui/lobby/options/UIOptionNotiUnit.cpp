/*
 * Shows the stored mute flags as toggles and writes back those the player has changed. _shown
 * holds the states that count as untouched; Load, AskDevice and Save each renew it after their
 * work. Kinds() gives the order that _shown and States() share.
 */
#include "game/ui/lobby/options/UIOptionNotiUnit.h"

#include "game/base/FSaveData.h"
#include "game/services/AnalyticsManager.h"

std::array<UIOptionNotiUnit::Kind, 6> UIOptionNotiUnit::Kinds() const
{
	using enum eSAVETYPE;
	return { { { kSystme_Noti_Toggle, PUSH_ENABLE }, { kAnnounce_Noti_Toggle, PUSH_ANNOUNCE }, { kNight_Noti_Toggle, PUSH_NIGHT },
		{ kEnergy_Noti_Toggle, PUSH_ENERGY }, { kArena_Noti_Toggle, PUSH_ARENA }, { kSchool_Noti_Toggle, PUSH_SCHOOL } } };
}

void UIOptionNotiUnit::Connect()
{
	for (const Kind& kind : Kinds())
		kind.toggle->EventCallBack = [this, isMaster = kind.toggle == kSystme_Noti_Toggle](int state, SelectEvent cause) {
			if (cause != SelectEvent::Click)
				return true;
			if (isMaster)
				OnMasterClick(state);
			else if (state == FToggle::ON)
				kSystme_Noti_Toggle->SetToggle(FToggle::ON);
			return true;
		};
}

void UIOptionNotiUnit::OnMasterClick(int state)
{
	for (const Kind& kind : Kinds())
		if (kind.toggle != kSystme_Noti_Toggle)
			kind.toggle->SetToggle(state);
	if (state == FToggle::OFF)
		AnalyticsManager::Instance().CheckAllow_OpenOptionUI();
}

void UIOptionNotiUnit::Load()
{
	// The flag mutes, so it is negated; a kind with no stored flag shows as on.
	for (const Kind& kind : Kinds())
		kind.toggle->SetToggle(!FSaveData::Instance().GetValueToBoolean(kind.setting, false));
	_shown = States();
	_asking.Start(AskDevice());
}

std::array<int, 6> UIOptionNotiUnit::States() const
{
	std::array<int, 6> states{};
	std::ranges::transform(Kinds(), states.begin(), [](const Kind& kind) { return kind.toggle->State(); });
	return states;
}

/// Where the device forbids notifications, the tab starts from the defaults. What is stored counts again once it allows them.
Task UIOptionNotiUnit::AskDevice()
{
	const bool isAllowed = co_await AnalyticsManager::Instance().GetMobileDeviceNotificationAllow();
	if (isAllowed)
		co_return;
	// This also replaces clicks made while the answer was pending. Renewing _shown afterwards
	// keeps the defaults from counting as changes.
	for (const Kind& kind : Kinds())
		kind.toggle->SetToggle(FToggle::ON);
	_shown = States();
}

bool UIOptionNotiUnit::Save()
{
	using enum eSAVETYPE;
	FSaveData& saved = FSaveData::Instance();
	bool changesTopics = false;
	const std::array<Kind, 6> kinds = Kinds();
	for (size_t i = 0; i < kinds.size(); i++)
	{
		const auto& [toggle, setting] = kinds[i];
		const bool isMuted = toggle->State() == FToggle::OFF;
		// Where the device forbids notifications, a muted kind shows as on. Left untouched, it
		// stays muted in the store; switched off, it already matches the stored flag. Neither case
		// writes anything.
		if (toggle->State() == _shown[i] || saved.GetValueToBoolean(setting, false) == isMuted)
			continue;
		saved.SetValue(setting, isMuted);
		// The other three kinds are stored without a new subscription to the topics.
		changesTopics |= setting == PUSH_ENABLE || setting == PUSH_ANNOUNCE || setting == PUSH_NIGHT;
	}
	_shown = States();
	return changesTopics;
}
