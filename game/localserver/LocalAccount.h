/// Persistence of the offline account: loads it from the settings store into GameInfo, and commits it back.
#pragma once

#include "engine/core/DateTime.h"
#include "game/state/AchieveData.h"
#include "game/state/MailData.h"
#include "game/state/RecordList.h"
#include "game/state/SaveForm.h"

#include <memory>
#include <optional>

/// A record that is over. It is stored beside those in use, whose places count from 0.
template <class Record>
struct SetAside : Record
{
	void Keep(SaveForm& form, int index) { Record::Keep(form, SaveForm::kMostItems + index); }
};

class LocalAccount
{
public:
	explicit LocalAccount(GameInfo& info);
	~LocalAccount();

	/// The next uid of each kind. They only grow, so no uid is used twice.
	struct Counters
	{
		int unit = 100000;
		int item = 200000;
		int artifact = 300000;
		int mail = 400000;
	};
	Counters NextUID;
	/// The daily quests are renewed after this.
	DateTime QuestResetTime;
	/// When this run last looked for what is due. Not saved.
	DateTime LastRenewal;
	/// When a member of the player's club last did something.
	DateTime LastClubDeed;
	/// In which the names of the player's club were last written. Not saved.
	std::optional<eLANGUAGE> ClubLanguage;
	// What has run out comes back if the clock was only ahead
	RecordList<SetAside<MailData>> ExpiredMails;
	RecordList<SetAside<PassData>> EndedPasses; // the last season of each, as it was paid

	bool Exists() const;
	/// Stores what GameInfo holds as the new account. It reaches the disk with the next commit.
	void Create();
	void Load();
	/// Writes what changed to the disk, in one transaction. Does nothing online, or while nobody is logged in: the empty
	/// records of the title screen must never replace the account.
	void Commit();

private:
	struct LargeLists;

	void Keep(SaveForm& form);
	void KeepCounters(SaveForm& form);

	GameInfo& _info;
	std::unique_ptr<LargeLists> _large;
	bool _isLoaded = false;
};
