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
	for (const Kind& kind : Kinds())
		kind.toggle->SetToggle(!FSaveData::Instance().GetValueToBoolean(kind.setting, false));
	_asking.Start(AskDevice());
}

/// Where the device forbids notifications, the stored flags mean nothing: the tab starts from the defaults.
Task UIOptionNotiUnit::AskDevice()
{
	const bool isAllowed = co_await AnalyticsManager::Instance().GetMobileDeviceNotificationAllow();
	if (!isAllowed)
		for (const Kind& kind : Kinds())
			kind.toggle->SetToggle(FToggle::ON);
}

bool UIOptionNotiUnit::Save() const
{
	using enum eSAVETYPE;
	FSaveData& saved = FSaveData::Instance();
	bool changesTopics = false;
	for (const auto& [toggle, setting] : Kinds())
	{
		const bool isMuted = toggle->State() == FToggle::OFF;
		if (saved.GetValueToBoolean(setting, false) == isMuted)
			continue;
		saved.SetValue(setting, isMuted);
		changesTopics |= setting == PUSH_ENABLE || setting == PUSH_ANNOUNCE || setting == PUSH_NIGHT;
	}
	return changesTopics;
}
