/// The notification tab of the options: a master switch and five kinds. A stored flag that is true mutes its kind.
#pragma once

#include "game/screens/FTab.h"
#include "game/screens/FUnit.h"
#include "schema/AppEnums.h"

#include <array>

class UIOptionNotiUnit : public FUnit
{
	FIELDS(UIOptionNotiUnit, kSystme_Noti_Toggle, kAnnounce_Noti_Toggle, kNight_Noti_Toggle, kEnergy_Noti_Toggle,
		kArena_Noti_Toggle, kSchool_Noti_Toggle)

public:
	void Connect();
	void Load();
	/// True if the push topics depend on a flag that has changed.
	bool Save();
	bool HasChanges() const { return States() != _shown; }

private:
	struct Kind
	{
		FToggle* toggle;
		eSAVETYPE setting;
	};
	/// The master comes first.
	std::array<Kind, 6> Kinds() const;
	std::array<int, 6> States() const;
	void OnMasterClick(int state);
	Task AskDevice();

	FToggle* kSystme_Noti_Toggle = nullptr;
	FToggle* kAnnounce_Noti_Toggle = nullptr;
	FToggle* kNight_Noti_Toggle = nullptr;
	FToggle* kEnergy_Noti_Toggle = nullptr;
	FToggle* kArena_Noti_Toggle = nullptr;
	FToggle* kSchool_Noti_Toggle = nullptr;
	std::array<int, 6> _shown{}; // before the player touched them
	TaskSlot _asking;
};
