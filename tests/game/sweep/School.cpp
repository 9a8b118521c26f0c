/*
 * Lists visits to the school screens: clubs, departments, chat, members, emblem and raids. Most go
 * through AsMember, which puts the player into a lively school before the screen opens, while a
 * few start from Visit to show the game without a school or with a setup of their own. Taps then
 * brings up a tab or an opened part of the same screen, and As tells these states apart.
 */
#include "Sweep.h"

#include "game/ui/school/UISchoolPopup.h"
#include "game/ui/school/chat/UISchoolChatPopup.h"
#include "game/ui/school/club/ClubPopups.h"
#include "game/ui/school/club/StorePopups.h"
#include "game/ui/school/club/UISchoolMissionPopup.h"
#include "game/ui/school/departments/DepartmentPopups.h"
#include "game/ui/school/departments/UISchoolDepartmentDetailPopup.h"
#include "game/ui/school/emblem/UISchoolMarkCustomPopup.h"
#include "game/ui/school/members/UISchoolClubJoinCreatePopup.h"
#include "game/ui/school/members/UISchoolManagementPopup.h"
#include "game/ui/school/members/UISchoolMemberDetailPopup.h"
#include "game/ui/school/raid/RaidPopups.h"
#include "tests/support/game/LivelySchool.h"

// Without an argument the callback does nothing, which suits pages that need no data. A visit that
// needs more than membership, such as the one prepared by Cheer, starts from Visit and does the
// joining itself.
template <class T>
static ScreenVisit AsMember(std::function<void(T&)> setData = [](T&) {})
{
	return Visit<T>(std::move(setData)).Given([](Player& player) {
		// Joining comes before the departments are opened, and Cheer keeps the same order.
		JoinLivelySchool(player.Info());
		OpenDepartments(player.Info());
	});
}

// Only the pointer is kept until the tap is made, so the path must live that long, as a string
// literal does.
static ScreenVisit::Act Taps(const char* path)
{
	return [path](Player& player) { player.Tap(path); };
}

// Follows the pointer unchecked, so it may be called only once the player has joined. The
// callbacks below do so, since AsMember joins before they run.
static const SchoolData& School() { return *GameInfo::Instance().SchoolData; }
static const GameTable& Tables() { return *GameInfo::Instance().GameTable; }

// Takes the reward on the new season page and goes on to the boss. All that the next page reads is
// written before the tap, and the wait ends the visit only once the start button is there.
static void ClaimSeason(Player& player)
{
	player.Info().RewardList = { { eREWARDTYPE::GOODS, 2, 150 } }; // as the page has promised
	player.Info().ServerData.SchoolRaidStageTableID = 900001;
	player.Info().ServerData.SchoolRaidEndTime = GetCurrentServerTime(player.Info()).AddDays(7);    // or he isn't announced
	player.Info().Settings.Store().Delete(Format("SeenRaidBoss.{0}", player.Info().UserData.UUID)); // by the picture before
	player.Tap("GetRewardBtn");
	player.WaitFor("StartSeasonBtn");
}

// Fills the decks of the cheering slots with two units each, so that the planning page has
// something to show.
static void Cheer(Player& player)
{
	GameInfo& info = player.Info();
	JoinLivelySchool(info);
	OpenDepartments(info);
	// The count runs on over all slots, so no place in the unit list is used twice: the first slot
	// takes places 5 and 6, the second 7 and 8.
	size_t next = 5; // the first ones are at work
	for (const SchoolCheeringSlotRow& row : Tables().SchoolCheeringSlots)
	{
		// Finds the slot's deck or makes one, and either way writes its number.
		DeckData& deck = info.DeckDataList.FindOrAdd(row.DeckID);
		deck.DeckID = row.DeckID;
		// When the units run out the remaining seats stay as they were, so a short list does no
		// harm.
		for (size_t seat = 0; seat < 2 && next < info.UnitList.size(); seat++)
			deck.UnitUIDList.at(seat) = info.UnitList[next++]->UnitUID;
	}
}

static const Visits visits = {
	Visit<UISchoolPopup>().As("NoSchool"),
	AsMember<UISchoolPopup>(),
	AsMember<UISchoolDepartmentPopup>(),
	AsMember<UISchoolDepartmentPopup>([](auto& page) { page.SetData(eDepartmentType::Research); }).As("Idle"),
	AsMember<UISchoolDepartmentDetailPopup>(
		[](auto& page) { page.SetData(*Tables().FindSchoolDepartmentSlot(201), *Tables().FindSchoolDepartmentPlay(21)); }),
	AsMember<UISchoolDepartmentDetailPopup>([](auto& page) { page.SetData(Tables().SchoolCheeringSlots[0]); })
		.As("Cheering")
		.Then(Taps("kAutoSetBtn")),
	AsMember<UISchoolDepartmentTimeSetPopup>(),
	AsMember<UISchoolDepartmentBoostPopup>(),
	Visit<UISchoolPlanningPopup>().Given(Cheer),
	AsMember<UISchoolClubPopup>(),
	AsMember<UISchoolClubPopup>().As("Bonus").Then(Taps("kEffectUnitList")),
	AsMember<UISchoolInfoPopup>([](auto& card) { card.SetData(School()); }),
	AsMember<UISchoolRankBonusPopup>(),
	AsMember<UISchoolMembershipPopup>(),
	AsMember<UISchoolDonationPopup>(),
	AsMember<UISchoolMissionPopup>(),
	AsMember<UISchoolChatPopup>(),
	AsMember<UISchoolChatPopup>().As("Emoticons").Then(Taps("EmoteBtn")),
	Visit<UISchoolClubJoinCreatePopup>(),
	Visit<UISchoolClubJoinCreatePopup>().As("Search").Then(Taps("JoinTab")),
	AsMember<UISchoolManagementPopup>(),
	AsMember<UISchoolManagementPopup>().As("Settings").Then(Taps("SettingsTab")),
	AsMember<UISchoolManagementPopup>().As("Applicants").Then(Taps("ApplicantsTab")),
	AsMember<UISchoolMemberDetailPopup>([](auto& card) {
		// The member is taken from the school unchecked, so the school that was joined must have
		// kMember in it.
		card.SetData(*School().FindMember(kMember));
	}).Then(Taps("DropdownBtn")),
	AsMember<UISchoolMarkCustomPopup>([](auto& editor) { editor.SetData(School().SchoolMark, {}); }),
	AsMember<UISchoolRaidInfoPopup>(),
	AsMember<UISchoolRaidInfoPopup>().As("Rewards").Then(Taps("RewardTab")),
	AsMember<UISchoolRaidNewSeasonPopup>(),
	AsMember<UISchoolRaidNewSeasonPopup>().As("NewBoss").Then(ClaimSeason),
};
